/*
 * Lets the user pick people from a list and add outside phones by number. One collection,
 * `picked`, ties the parts together: the list and the phone popup add to it, the chips show it,
 * and its updates drive the member count and the callback to the owner. For a new room it is the
 * record's own collection, so the picks are part of the record at once; otherwise the owner
 * fetches them with `getTempUsersCollection`.
 */
import type Backbone from 'backbone';
import _ from 'underscore';
import { ChipListComponent, ChipModel } from '../../components/controls/chips';
import { View } from '../../components/view';
import { loginUserManager } from '../../connection/session';
import { tell, untilEvent } from '../../core/alerts';
import { appStateManager } from '../../core/app-state';
import { formatPhoneNumber } from '../../core/helpers';
import { localizationManager } from '../../core/i18n';
import { Event } from '../../core/mvc';
import { USER_STATUS, USER_TYPE, type UserModel, UsersCollection, workplaceOf } from '../../records/users';
import { UsersListView } from '../picker/UsersListView';
import { memberChipIcon } from '../rows';
import { StepView } from '../StepView';
import template from './AddUsersToGroupView.hbs';
import { GroupAddExternalPhones } from './GroupAddExternalPhones';
import { normalizeNumber, type TypedPhone } from './phoneNumbers';
import './adding.css';

/** Picks people and outside phones: for a new room into the record, for one that exists into a set of its own. */
@View({ className: 'group-settings group-settings--add-users' })
export class AddUsersToGroupView extends StepView {
  declare private picked: UsersCollection;

  initialize(): void {
    // Falls back to a fresh collection also when a new room's record has no users yet.
    this.picked = (this.options.isCreate && this.model.get('users')) || new UsersCollection();
    this.listenTo(this.picked, 'update', this.showCount);
  }

  getTempUsersCollection(): UsersCollection {
    return this.picked;
  }

  render(): this {
    const { excludeIds, excludeRoomIds } = this.options;
    const handleUserUnselected = (user: Backbone.Model) => this.handleUserUnselected(user);
    // The template below replaces the elements in which the earlier subviews stood, so those have
    // to go first.
    this.removeSubviews();
    this.$el.html(template({ isPhoneAvailable: !this.model.get('readOnly') && appStateManager.hasTelephony() }));

    // Unless the owner names the ids to leave out, just the signed-in user is missing from the
    // candidates.
    const candidates = new UsersListView({
      room: this.model.attributes,
      selectedUsers: this.picked,
      members: this.options.members,
      excludeIds: excludeIds ?? [loginUserManager.getUserId() ?? ''],
      excludeRoomIds,
      handleUserUnselected,
    });
    const chips = new ChipModel({
      items: this.picked,
      getChipIcon: (user) => memberChipIcon(user as UserModel),
      getChipNote: (user) => workplaceOf(user.attributes),
      handleChipRemoved: handleUserUnselected,
    });
    this.setSubview('candidates', candidates);
    this.setSubview('chips', new ChipListComponent({ el: this.$('.js-picked')[0], model: chips }));
    // The search belongs to the list, so it can be made only after `candidates` exists.
    this.setSubview('search', candidates.createSearch());
    for (const name of ['candidates', 'chips', 'search']) this.renderSubview(name);
    // Drawing changes nothing in the collection and so fires no `update`; the first count has to
    // be shown by hand.
    this.showCount();
    return this;
  }

  @Event('click .js-add-number')
  handleAddNumber({ currentTarget: control }: JQuery.TriggeredEvent): void {
    // A second click replaces the open popup, so two never stand over each other.
    this.removeSubview('phones');
    // The popup starts at the lower edge of the clicked control: one at 40 with a height of 32
    // gives 72.
    const popup = new GroupAddExternalPhones({
      offsetTop: control.offsetTop + control.offsetHeight,
      addExternalPhones: (phones) => this.addExternalPhones(phones),
    });
    this.setSubview('phones', popup);
    this.$el.append(popup.render().el);
  }

  remove(options?: unknown): this {
    super.remove(options);
    // A collection made for this view ends with it. The one of a new room belongs to the record
    // and must outlive the step.
    if (!this.options.isCreate) this.picked.release();
    return this;
  }

  private handleUserUnselected(user: Backbone.Model): void {
    // Removing a user from the set does not touch the user's status, so it is reset first;
    // listeners to the removal then find it as usual.
    user.set({ status: USER_STATUS.USUAL });
    this.picked.remove(user as UserModel);
  }

  private addExternalPhones(phones: TypedPhone[]): void {
    for (const { name, number } of phones) {
      // The check runs anew for each phone, so a number typed in two rows is added once and
      // reported the second time.
      if (this.checkPhoneAdded(number)) this.showAlreadyAdded(number);
      else
        this.picked.add({
          id: _.uniqueId('phone'),
          type: USER_TYPE.PHONE,
          name,
          number,
          isExternal: true,
          isSelected: true,
        });
    }
  }

  private checkPhoneAdded(number: string): boolean {
    // The server keeps a number without its plus.
    const isSame = (other?: string | null) => other?.replace(/^\+/, '') === normalizeNumber(number).replace(/^\+/, '');
    // Looks through both the picks and the present members. A phone entry has to match exactly,
    // while the short phones of a user are compared without the plus: "+74950001122" equals
    // "74950001122".
    return [...this.picked.models, ...(this.options.members?.models ?? [])].some(
      ({ attributes }) => attributes.number === number || attributes.sip?.some(({ shortPhone }) => isSame(shortPhone)),
    );
  }

  private showAlreadyAdded(number: string): void {
    const title = formatPhoneNumber(normalizeNumber(number)) ?? number;
    const message = localizationManager.get('number-already-added-error');
    // Not awaited, so the remaining phones are added while the message is open. It goes when the
    // view does.
    void tell({ title, message, isAlert: true, until: [untilEvent(this, 'remove')] });
  }

  private showCount(): void {
    // For a new room the user who creates it counts too: three picks make 4 there, and 3 in a room
    // that exists.
    const count = this.picked.length + Number(this.options.isCreate);
    this.$('.js-members-count').text(count ? `${this.word('new-modal-members')}: ${count}` : '');
    this.options.handleUsersCollectionChange(count);
  }
}
