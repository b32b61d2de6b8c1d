/*
 * Draws the side panel of a group's call: a bar of tabs above one content area. `panelTabs` tells
 * from the models which tabs are allowed and what they count, `renderTabs` builds the bar from
 * that, and a selection goes to `handleSelectTabItem`, which swaps the content. `activeTab` is the
 * chosen tab and `shownTab` the one whose content is in place; while they agree, the bar can be
 * rebuilt without touching the content. Events from the models, the chat and the socket refresh
 * counts or rebuild the bar.
 */
import type { ConferenceModel, ConferenceStateModel } from '../../call-engine';
import { TabsComponent, TabsModel } from '../../components/controls/tabs';
import { BaseView, type ChildView, View } from '../../components/view';
import { loginUserManager } from '../../connection/session';
import { APP_EVENTS, channel, eventBus, SOCKET_IS_BACK } from '../../core/bus';
import { getChatIdFromRoomID } from '../../core/helpers';
import { localizationManager } from '../../core/i18n';
import { Event } from '../../core/mvc';
import { loadAccessRequestsView } from '../../groups';
import type { ChatModel } from '../../records/chats';
import { AccessRequestCountModel, subscribeToUserUpdates } from '../../records/rooms';
import { FoundHandRaisingParticipants } from '../hands';
import conferenceInfoPanelTemplate from './conferenceInfoPanelTemplate.hbs';
import { ConferenceMembersView } from './members/ConferenceMembersView';
import { openModerationMenu } from './openModerationMenu';
import { type PanelTab, panelTabs } from './panelTabs';
import { panelTexts } from './panelTexts';
import './ConferenceInfoPanelView.css';

type AccessRequestsView = InstanceType<Awaited<ReturnType<typeof loadAccessRequestsView>>>;

/**
 * 3 becomes `(3)`, while 0 gives an empty text, so no empty brackets appear.
 */
const inBrackets = (count: number) => (count > 0 ? `(${count})` : '');

/** Beside the stage of a group's call: who belongs to it, who waits to be admitted, and whose hand is up. */
@View({ className: 'info-panel-settings conference-panel' })
export class ConferenceInfoPanelView extends BaseView<ConferenceModel, { state: ConferenceStateModel }> {
  /**
   * `declare` gives the type without creating a field. A real one could be reset after the base
   * constructor and lose what `initialize` has stored.
   */
  declare private activeTab: PanelTab;
  /** Whose content is there. */
  declare private shownTab?: PanelTab;
  declare private accessRequestsCount: AccessRequestCountModel;
  declare private chatModel?: ChatModel | null;
  /**
   * The actions button is hidden while this is true.
   */
  declare private isSelectingRequests: boolean;
  /**
   * Loading and fetching may finish after the view is gone; their callbacks look here first.
   */
  declare private isRemoved: boolean;
  declare private unsubscribe?: () => void;

  initialize(): void {
    this.activeTab = 'members';
    this.isSelectingRequests = false;
    this.isRemoved = false;
    this.accessRequestsCount = new AccessRequestCountModel({ roomID: this.model.get('roomID') ?? '' });
    this.listenTo(this.accessRequestsCount, 'change:count', () => this.showCount('requests'));
    this.listenTo(this.model, {
      'change:userStatus': this.followRight,
      'change:usersCount': () => this.showCount('members'),
    });
    this.listenTo(this.model.members, 'add remove', () => this.showCount('members'));
    this.listenTo(this.options.state, {
      'change:chatModel': this.followChat,
      'change:raisedHands': () => this.showCount('hand-rising'),
    });
    // The count may have changed while the connection was down, so it is asked for again.
    this.listenTo(channel('socket-channel'), SOCKET_IS_BACK, this.fetchRequestsCount);
    this.listenTo(eventBus, APP_EVENTS.CONFERENCE_PANEL_CHANGE_BUTTON_STATE, (isSelecting: boolean) => {
      this.isSelectingRequests = isSelecting;
      this.toggleActionButton(isSelecting);
    });
  }

  render(): this {
    this.$el.html(conferenceInfoPanelTemplate({ actionsLabel: panelTexts().t('actions') }));
    // The template has to be in place first: this ends in `renderTabs`, which appends to
    // `.js-tabs`.
    this.followChat();
    return this;
  }

  handleSelectTabItem(key: PanelTab): void {
    this.activeTab = key;
    const isShown = key === this.shownTab;
    // The selection goes with the content that is about to be replaced. It is reset before
    // `renderHeader`, which reads it to show or hide the button.
    if (!isShown) this.isSelectingRequests = false;
    this.renderHeader();
    // Another administrator may change the link at any time: what has been typed or ticked below the tabs stays.
    if (isShown) return;
    this.shownTab = key;
    // The content is either a view or the component with the raised hands, under different names,
    // so both are cleared.
    this.removeSubview('content');
    this.removeComponentSubview('hands');
    if (key === 'members') this.showMembers();
    else if (key === 'requests') void this.showRequests();
    else this.showRaisedHands();
  }

  /** The roster has one request at a time, and tells nobody of a member before all are in their places. */
  membersFetch(): void {
    this.model.conferenceParticipants.fetch({ success: () => this.subscribeToUserUpdates() });
  }

  @Event('click .js-participants-menu')
  handleActionButtonClick(event: JQuery.TriggeredEvent): void {
    const $button = this.$('.js-participants-menu');
    if (this.activeTab === 'requests') {
      // While the requests' view is still loading there is no `content`, and the click does
      // nothing.
      this.getSubview<AccessRequestsView>('content')?.onActionBtnClick(event, $button);
      return;
    }
    this.removeSubview('menu');
    this.registerSubview('menu', openModerationMenu(this.model, this.options.state, $button));
  }

  remove(options?: unknown): this {
    this.isRemoved = true;
    // This subscription and the count model are not tied to the view's listeners, so they are
    // given up by hand.
    this.unsubscribe?.();
    this.accessRequestsCount.release();
    return super.remove(options);
  }

  private get tabs() {
    // Worked out anew at each reading, so rights and counts are those of the moment.
    return panelTabs({ conference: this.model, state: this.options.state, requests: this.accessRequestsCount });
  }

  /** The chat may become known only later, and another after a move. */
  private followChat(): void {
    // Without this, changes in the former chat's room would go on rebuilding the tabs.
    if (this.chatModel) this.stopListening(this.chatModel);
    this.chatModel = this.options.state.get('chatModel');
    if (this.chatModel) {
      this.listenTo(this.chatModel, {
        'change:room.link change:room.userStatus': this.renderTabs,
        'change:room.showHandRaisedUsersToAll': () => {
          // Whichever tab was open, this change leads back to the members.
          this.activeTab = 'members';
          this.renderTabs();
        },
      });
    }
    this.renderTabs();
  }

  /** The rows offer what the user may do. */
  private followRight(): void {
    // With the old value, `handleSelectTabItem` would take the same tab for already shown and keep
    // rows made for the former right.
    this.shownTab = undefined;
    this.renderTabs();
  }

  private renderTabs(): void {
    const { tabs } = this;
    this.fetchRequestsCount();
    // Somebody who loses the right to the open tab, as that of the requests, lands on the members
    // instead of on forbidden content.
    if (!tabs[this.activeTab].isAllowed) this.activeTab = 'members';

    const items = Object.entries(tabs).map(([key, { titleKey, icon, activeIcon, count, isAllowed }]) => {
      return { key, icon, activeIcon, isAllowed, label: localizationManager.get(titleKey), title: inBrackets(count) };
    });
    const onSelect = (key: string) => this.handleSelectTabItem(key as PanelTab);
    const model = new TabsModel({ items, activeKey: this.activeTab, withUnderline: true, onSelect });
    const component = new TabsComponent({ model });
    this.removeSubview('tabs');
    this.registerSubview('tabs', component);
    this.$('.js-tabs').append(component.el);
    component.render();
  }

  private fetchRequestsCount(): void {
    if (this.tabs.requests.isAllowed) this.accessRequestsCount.fetch();
  }

  private renderHeader(): void {
    const { titleKey, count, hasActions } = this.tabs[this.activeTab];
    // A count of 12 puts ` (12)` after the title; with 0, `trim` takes away the space that is
    // left.
    this.$('.info-panel-settings__title').text(`${localizationManager.get(titleKey)} ${inBrackets(count)}`.trim());
    this.toggleActionButton(!hasActions || this.isSelectingRequests);
  }

  private showCount(key: PanelTab): void {
    // Counts may change before the bar is first built; then there is nothing to update yet.
    this.getSubview<TabsComponent>('tabs')?.changeTitle(key, inBrackets(this.tabs[key].count));
    if (key === this.activeTab) this.renderHeader();
  }

  private toggleActionButton(isHidden: boolean): void {
    this.$('.js-participants-menu').prop('hidden', isHidden);
  }

  private showMembers(): void {
    const { model: conference, options } = this;
    this.showContent(
      new ConferenceMembersView({
        model: conference.conferenceParticipants,
        conference,
        conferenceState: options.state,
        membersFetch: () => this.membersFetch(),
      }),
    );
  }

  private async showRequests(): Promise<void> {
    const AccessRequestsView = await loadAccessRequestsView();
    // Another tab may have been chosen during the load, and a late view would push out its
    // content. If the user left and came back meanwhile, both loads get this far, and
    // `showContent` replaces the first view with the second.
    if (this.isRemoved || this.activeTab !== 'requests') return;
    const { accessRequestsCount } = this;
    this.showContent(
      new AccessRequestsView({ roomID: accessRequestsCount.roomID, accessRequestsCount, isConference: true }),
    );
  }

  private showRaisedHands(): void {
    const { model: conference, options } = this;
    // It shares the holder with the views, but takes plain props: the ids are turned into strings,
    // empty where unknown.
    this.addComponentSubview('hands', {
      component: FoundHandRaisingParticipants,
      container: this.$('.js-subview-holder')[0] as HTMLElement,
      props: {
        conferenceId: String(options.state.get('confId')),
        isConference: conference.isConferenceCall(),
        userId: loginUserManager.getUserId() ?? '',
        roomId: getChatIdFromRoomID(conference.get('roomID')) ?? '',
      },
    });
  }

  private showContent(view: ChildView & { el: HTMLElement; render(): unknown }): void {
    this.removeSubview('content');
    this.registerSubview('content', view);
    this.$('.js-subview-holder').append(view.el);
    view.render();
  }

  /** The same push serves a chat's open members panel. */
  private subscribeToUserUpdates(): void {
    if (this.isRemoved) return;
    // Members can be fetched many times, but `??=` subscribes once, and `remove` has a single
    // subscription to end.
    this.unsubscribe ??= subscribeToUserUpdates(this.model.get('roomID') ?? '');
  }
}
