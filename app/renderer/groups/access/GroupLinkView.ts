/*
 * Shows the link of a group in its settings and lets the user ask for one, give it up, copy it or
 * choose how long it lasts. The model is the one source of truth: the switch, the remove button
 * and the select only set or unset `link` on it, and `onLinkChange` then brings the value line,
 * the select and the switch into step. Changes that reach the model from elsewhere take the same
 * path. A link that goes is kept in the view, so that a later one can take over its settings.
 */
import { SelectComponent, SelectInputModel } from '../../components/controls/select';
import type { SwitchComponent } from '../../components/controls/switch';
import { takeFocus } from '../../components/focus';
import { View } from '../../components/view';
import { untilEvent } from '../../core/alerts';
import { MIN_SERVER_VERSION } from '../../core/consts';
import { compareAvailabilityFeatures } from '../../core/helpers';
import { localizationManager } from '../../core/i18n';
import { Event, ListenToModel } from '../../core/mvc';
import { describeValidity } from '../../records/chats';
import type { RoomLink } from '../../records/rooms';
import { groupTexts } from '../groupTexts';
import { StepView } from '../StepView';
import lineTemplate from './accessLine.hbs';
import { confirmLinkRemoval } from './confirmLinkRemoval';
import { copyText } from './copyText';
import template from './GroupLinkView.hbs';
import { invitationText, joinAddress } from './invitation';
import { describeLifetime, endOf, isValid, lifetimeChoices, newLink } from './linkLifetimes';
import { showAccessValue } from './showAccessValue';

const LINE = {
  labelKey: 'link',
  copyKey: 'link-context-menu-item-copy-link',
  removeKey: 'link-context-menu-item-remove-link',
};

/** Asks for a link or gives it up, and chooses how long it lasts. */
@View({ className: 'group-settings__item-wrapper group-settings__item-wrapper--flex-column' })
export class GroupLinkView extends StepView {
  declare private isEditing?: boolean;
  /**
   * Set when the model loses its link while this view is open; `formerLink` prefers it to the
   * model's earlier state.
   */
  declare private removedLink?: RoomLink | null;

  render(): this {
    const link = this.model.getLink();
    const editLabel = groupTexts().t('change-lifetime');
    this.$el.html(template({ isCreate: this.options.isCreate, line: lineTemplate(LINE), editLabel }));
    this.placeSwitch('switch', localizationManager.get('external-link'), link, (isOn) =>
      isOn ? this.model.set({ link: newLink(this.formerLink) }) : this.deleteLink(),
    );
    this.$('.js-link-block').toggle(Boolean(link));
    if (link) this.renderSelect(link);
    if (link) this.showLink(link);
    return this;
  }

  @Event('click .js-remove-value')
  async deleteLink(): Promise<void> {
    // With nobody waiting, or on a server without access by request, the link goes without a
    // question.
    const mustAsk = this.hasPendingRequests && compareAvailabilityFeatures(MIN_SERVER_VERSION.ACCESS_BY_REQUEST);
    // The question loses its point when the view closes or when the link changes under it, for
    // example because another client has removed it.
    const until = [untilEvent(this, 'remove'), untilEvent(this.model, 'change:link')];
    const { readOnly: isChannel, name } = this.model.attributes;
    // A refusal leaves the model as it was, so no `change:link` comes to correct the switch that
    // the click has already turned off. It has to be set back by hand.
    if (mustAsk && !(await confirmLinkRemoval({ isChannel, name }, until))) return this.showSwitch();
    this.model.unset('link');
  }

  @Event('click .js-copy-value')
  copyLink({ currentTarget }: JQuery.TriggeredEvent): void {
    copyText(joinAddress(this.model.getLink()) ?? '', currentTarget, 'copy-link');
  }

  @Event('click .js-copy-invitation')
  copyLinkInvite({ currentTarget }: JQuery.TriggeredEvent): void {
    copyText(invitationText(this.model.attributes), currentTarget, 'copy-link-invite');
  }

  @Event('click .js-edit-lifetime, .js-lifetime-rows')
  editLinkAttributes(): void {
    const link = this.model.getLink();
    // An expired link keeps the lifetime it had: the click on its rows does nothing, and
    // `showLink` hides the edit button.
    if (!link || !isValid(link)) return;
    // Must be set before `showLink`, which reads it to choose between the form and the plain rows.
    // The focus can move only once the form is visible.
    this.isEditing = true;
    this.showLink(link);
    takeFocus(this.$('.js-lifetime-form button')[0]);
  }

  @ListenToModel('change:link')
  onLinkChange(): void {
    const link = this.model.getLink();
    const before = this.model.previous('link');
    // Stays empty when there was no link before, which makes the comparison below fail and a
    // select be drawn for the new link.
    const shownLifetime = before && this.getSubview<SelectComponent<number>>('lifetime')?.model.value;
    // What was chosen in the select shows there already.
    if (link && (before?.url !== link.url || shownLifetime !== (link.duration ?? 0))) this.renderSelect(link);
    if (link) this.showLink(link);
    // Whoever has removed it: the next one admits as it did.
    else this.removedLink = before;
    this.slide('.js-link-block', link);
    this.showSwitch();
  }

  private get formerLink(): RoomLink | null | undefined {
    return this.removedLink ?? this.model.getPrevModelState().link;
  }

  private showSwitch(): void {
    this.getSubview<SwitchComponent>('switch')?.setCheck(Boolean(this.model.getLink()));
  }

  private showLink(link: RoomLink): void {
    // A link that is still to be created shows the form at once, since its lifetime has yet to be
    // chosen.
    const showsForm = Boolean(this.isEditing || link.new);
    showAccessValue(this.$el, joinAddress(link), this.word('edit-link-message'));
    this.$('.js-lifetime-form').prop('hidden', !showsForm);
    this.$('.js-lifetime-rows').prop('hidden', showsForm);
    this.$('.js-edit-lifetime').prop('hidden', showsForm || !isValid(link));
    this.$('.js-lifetime').text(describeLifetime(link.duration));
    this.$('.js-lifetime-end').text(describeValidity(endOf(link)));
  }

  private renderSelect(link: RoomLink): void {
    const model = new SelectInputModel<number>({
      title: `${localizationManager.get('validity-link')}:`,
      items: lifetimeChoices(link),
      value: link.duration ?? 0,
      displayFn: describeLifetime,
      // The link is read at the moment of the choice and copied with the new duration. Changing
      // the stored object in place would fire no `change:link`, because Backbone would compare it
      // with itself.
      onSelect: (duration) => this.model.set({ link: { ...this.model.getLink(), duration } }),
    });
    const select = new SelectComponent({ model, position: 'top' });
    this.removeSubview('lifetime');
    this.setSubview('lifetime', select);
    this.$('.js-lifetime-form').append(select.render().el);
  }
}
