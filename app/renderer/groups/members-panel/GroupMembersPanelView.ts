/*
 * Shows a room's people: their count, a search field, the invitation link and the list. After
 * building the frame, render calls showRoom, showLink, showMembers and followSight, and the same
 * methods serve as listeners, so a change refreshes its own part without rendering the panel
 * again. The search text and the chat's collection decide which rows appear. The unsubscribe
 * function is held while the panel is in sight and has to be called when it closes or is removed.
 */
import type Backbone from 'backbone';
import { SearchComponent, SearchInputModel } from '../../components/controls/search';
import { BaseView, View } from '../../components/view';
import { offlineManager } from '../../connection/offline';
import { loginUserManager } from '../../connection/session';
import { APP_EVENTS, channel } from '../../core/bus';
import { EDIT_GROUP_STEPS, USER_TYPES } from '../../core/consts';
import { localizationManager } from '../../core/i18n';
import { Event } from '../../core/mvc';
import type { AnyChat } from '../../records/chats';
import { type AccessRequestCountModel, type RoomUsersCollection, subscribeToUserUpdates } from '../../records/rooms';
import { GroupMembersMenuView } from '../member-menu/GroupMembersMenuView';
import { GroupSettingsModalLoader } from '../modal/GroupSettingsModalLoader';
import { editableRoomOf } from '../modal/modalOptions';
import { findMembers, GroupMemberView, PeopleListView } from '../rows';
import template from './groupMembersPanel.hbs';
import linkTemplate from './linkBlock.hbs';
import './GroupMembersPanelView.css';

/** A room's members, over the collection that its chat has loaded anyway. Their presence is pushed while it is in sight. */
@View({ className: 'info-panel-users' })
export class GroupMembersPanelView extends BaseView<AnyChat, { accessRequestsCount?: AccessRequestCountModel }> {
  /**
   * These are declared only, because Backbone's constructor calls initialize, which fills them;
   * ordinary field definitions would run after it and could reset them.
   */
  declare private chatUsers: RoomUsersCollection;
  declare private infoPanelState?: Backbone.Model;
  declare private searchStr: string;
  declare private list?: PeopleListView;
  declare private unsubscribe?: () => void;

  initialize(): void {
    this.searchStr = '';
    this.chatUsers = this.model.getChatUsers();
    this.infoPanelState = channel('app-channel').request(APP_EVENTS.APP_INFO_PANEL_STATE_REQUEST);
    this.listenTo(this.infoPanelState, 'change:closed', this.followSight);
    this.listenTo(this.model, { 'change:room': this.showRoom, 'change:room.link': this.showLink });
    // A new name or login can change who matches, so it matters only during a search.
    this.listenTo(this.chatUsers, {
      'update reset change:isFetching': this.showMembers,
      'change:name change:userid': () => this.searchStr && this.showMembers(),
    });
    // The chat's own load may have failed.
    this.loadMissing();
  }

  render(): this {
    const { model: chat, chatUsers: collection } = this;
    // Clears what an earlier render registered, before its elements are replaced.
    this.removeSubviews();
    this.$el.html(template({ isExternalUser: loginUserManager.getUserType() !== USER_TYPES.DEFAULT }));

    const onSearch = (text: string) => this.handleUsersSearch(text);
    const field = new SearchComponent({ model: new SearchInputModel({ onSearch, onCancel: () => onSearch('') }) });
    this.registerSubview('search', field);
    this.$('.js-search-members').append(field.render().el);

    this.list = new PeopleListView({ createRow: (model) => new GroupMemberView({ model, chat, collection }) });
    this.registerSubview('list', this.list);
    this.list.$('ul').addClass('group-contacts');
    this.$el.append(this.list.el);

    // These write into the template's elements and the list, so both must exist by now.
    this.showRoom();
    this.showLink();
    this.showMembers();
    this.followSight();
    return this;
  }

  handleUsersSearch(text: string): void {
    this.searchStr = text;
    this.showMembers();
    this.list?.el.scrollTo(0, 0);
  }

  @Event('click .js-people-retry')
  loadMissing(): void {
    // Serves both initialize and the retry button; does nothing while a load runs or when no page
    // is missing.
    if (this.isLoadIncomplete) this.chatUsers.fetchAll();
  }

  @Event('click .js-group-add-user')
  handleAddUser(): void {
    if (offlineManager.showStatus) return;
    const { model: chat } = this;
    // It goes with the session and with the room, not with this panel: who was picked stays when another chat opens.
    new GroupSettingsModalLoader({
      isCreate: false,
      model: editableRoomOf(chat),
      initialStep: EDIT_GROUP_STEPS.ADD_MEMBERS,
      excludeRoomIds: [chat.roomID ?? ''],
    }).open();
  }

  @Event('click .js-group-ext-link')
  @Event('contextmenu .js-group-ext-link')
  toggleExtLinkMenu(event: JQuery.TriggeredEvent): void {
    event.preventDefault();
    const { model } = this;
    const menu = new GroupMembersMenuView({
      model,
      event,
      accessRequestsCount: this.options.accessRequestsCount,
      externalLinkMenu: true,
      $targetEl: this.$('.js-group-ext-link'),
      checkCurrentUserAdmin: () => model.hasAdmin(),
    });
    // One link menu at a time: the former goes before the new one takes its key.
    this.removeSubview('linkMenu');
    this.registerSubview('linkMenu', menu.render());
  }

  remove(): this {
    // A panel removed while closed, or before it was rendered, has no subscription to end.
    this.unsubscribe?.();
    return super.remove();
  }

  private get usersCount(): number {
    return this.model.getUsersCount() ?? 0;
  }

  /**
   * Tells a failed load from a running one: a page is missing though nothing is being fetched.
   * showMembers passes it on as hasFailed.
   */
  private get isLoadIncomplete(): boolean {
    return !this.chatUsers.isFetching && this.chatUsers.hasMissingPage;
  }

  private showRoom(): void {
    const count = this.usersCount;
    this.$('.js-users-count').text(`${count} ${localizationManager.getPluralisation('participant-plural', count)}`);
    this.$('.info-panel-users__form').prop('hidden', count === 0);
    this.$('.info-panel-users__add').prop('hidden', !this.model.hasAdmin());
  }

  private showLink(): void {
    // Without a link the block is emptied as well as hidden, so no old link stays in the page.
    const { link } = this.model.getChatInfo();
    this.$('.js-link-panel')
      .prop('hidden', !link)
      .html(link ? linkTemplate(link) : '');
  }

  private showMembers(): void {
    const { chatUsers, searchStr } = this;
    const state = { isLoading: chatUsers.isFetching, isSearch: Boolean(searchStr), hasFailed: this.isLoadIncomplete };
    // Listeners are attached in initialize, before render has made the list, hence the optional
    // call.
    this.list?.show(findMembers(chatUsers.models, searchStr), state);
  }

  /**
   * Runs on each render and each change of closed. The ??= keeps repeated calls from subscribing
   * twice, and clearing the field lets a reopened panel subscribe again. A missing state model
   * counts as open.
   */
  private followSight(): void {
    if (this.infoPanelState?.get('closed')) {
      this.unsubscribe?.();
      this.unsubscribe = undefined;
    } else {
      this.unsubscribe ??= subscribeToUserUpdates(this.model.roomID ?? '');
    }
  }
}
