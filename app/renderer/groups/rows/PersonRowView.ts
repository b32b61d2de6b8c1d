/*
 * Draws the part that people's rows have in common and keeps it in step with the record. `render`
 * lays out the markup, with the subclass's `drawEnd` after it, and then fills it through the
 * `show...` methods. The record's events call the same methods, so a change rewrites its own part
 * and leaves the rest of the row in place. Clicks and keys are left to the subclass's `activate`.
 */
import type Backbone from 'backbone';
import { BaseView } from '../../components/view';
import { pictureAvatar, presenceOfUser } from '../../contacts';
import { describePresence } from '../../records/chats';
import { type PersonModel, type UserFields, workplaceOf } from '../../records/users';
import template from './personRow.hbs';
import './rows.css';

/** Picture, name and the line below. It keeps nothing of its own, so a row built late is like any other. */
export abstract class PersonRowView<Options, Person extends Backbone.Model<UserFields> = PersonModel> extends BaseView<
  Person,
  Options
> {
  /** A click on the row, or Enter or the space bar while it has the focus. */
  protected abstract activate(event: JQuery.TriggeredEvent): void;

  /** The markup at the row's right end. */
  protected abstract drawEnd(): string;

  /**
   * Runs at the end of `render` and again on each change of status, so it must also clear a role
   * that is gone.
   */
  protected abstract showRole(): void;

  initialize(_options?: Backbone.ViewOptions<Person>): void {
    // The events follow the fields that each method reads; a method that comes to read another
    // field needs its event here.
    this.listenTo(this.model, {
      'change:name': this.showName,
      'change:type change:position change:companyName': this.showPlace,
      'change:avatar': this.showAvatar,
      'change:status': this.showRole,
      'change:mood change:doNotDisturb change:inCall change:showCallStatus change:onlineStatus change:lastSeen':
        this.showPresence,
      destroy: () => this.remove(),
    });
    // Bound to the row's own element, so the handlers outlive the markup that `render` replaces.
    this.$el.on('click', (event) => this.activate(event));
    this.$el.on('keydown', (event) => {
      // Keys pressed in a button or checkbox inside the row bubble up to here; they belong to that
      // control.
      if (event.target !== this.el || (event.key !== 'Enter' && event.key !== ' ')) return;
      // Keeps the space bar from scrolling the list.
      event.preventDefault();
      event.stopPropagation();
      this.activate(event);
    });
  }

  render(): this {
    this.$el.addClass('person-row').html(template() + this.drawEnd());
    // The picture without an address goes in first, because `showAvatar` draws nothing for a
    // person who has none.
    this.$('.js-user-avatar').html(pictureAvatar(null, false));
    this.showAvatar();
    this.showName();
    this.showPlace();
    this.showPresence();
    this.showRole();
    return this;
  }

  protected getName(): string {
    return this.model.get('name') ?? '';
  }

  protected getUserDesc(): string {
    return describePresence(this.model.attributes) ?? '';
  }

  private showName(): void {
    // `text` shows a name such as "<b>A</b>" letter by letter instead of as markup.
    this.$('.js-user-name').text(this.getName()).attr('data-melbo-title', this.getName());
  }

  private showPlace(): void {
    const place = workplaceOf(this.model.attributes);
    this.$('.js-user-place').text(place).attr('data-melbo-title', place);
  }

  private showAvatar(): void {
    const picture = this.model.get('avatar')?.thumbnail?.nameOnServer;
    if (picture) this.$('.js-user-avatar').html(pictureAvatar(`user/${picture}`, false));
  }

  protected showPresence(): void {
    const presence = presenceOfUser(this.model.attributes);
    // Null takes the attribute away, so no empty tooltip is left when there is no presence.
    this.$('.js-user-avatar-wrapper').attr('data-melbo-title', presence?.text ?? null);
    this.$('.js-user-mood')
      .prop('hidden', !presence)
      .css('background-color', presence?.color ?? '');
    this.$('.js-user-desc').text(this.getUserDesc());
  }
}
