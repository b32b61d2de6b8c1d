/*
 * Draws the panel of one chat record and keeps it in step with that record. Selection events lead
 * through handleRoomSelect to follow, which swaps the held record and its listeners, and then to
 * render, which builds the markup and places the sections that shownSections allows. Later changes
 * of the record redraw single sections through place, while a change in the string from rightsIn
 * redraws the whole panel. Outside a user's profile a PanelColumn accompanies the view; calls to
 * it are optional because a profile has none.
 */
import { BaseView, type ShownView, View } from '../../components/view';
import { APP_EVENTS, channel, eventBus, SOCKET_IS_BACK } from '../../core/bus';
import { CHAT_TYPES } from '../../core/consts';
import { localizationManager } from '../../core/i18n';
import { Event } from '../../core/mvc';
import { InfoPanelExtNumberView, InfoPanelLinkView } from '../../groups';
import { SharedMediaCountersView } from '../../media';
import { type AnyChat, toggleChatInfoPanel } from '../../records/chats';
import { InfoPanelAboutView } from '../about/InfoPanelAboutView';
import { InfoPanelSettingsView } from '../actions/InfoPanelSettingsView';
import { InfoPanelDetailsView, type ShowDetails } from '../details/InfoPanelDetailsView';
import { InfoPanelHeaderView } from '../header/InfoPanelHeaderView';
import { askToCancelRequest } from './askToCancelRequest';
import { createNotificationsSwitch } from './createNotificationsSwitch';
import infoPanelSettingsTemplate from './infoPanelSettingsTemplate.hbs';
import { PanelColumn } from './PanelColumn';
import { shownSections } from './shownSections';
import './ChatInfoPanelView.css';

/**
 * Folds the three flags into one string that compares by value: a chat that waits for approval
 * gives 'true,false,false', and 'false,false,false' once it is let in. A missing flag or a missing
 * room counts as false.
 */
function rightsIn({ attributes: { waitingForJoinApprove, room } }: AnyChat): string {
  return [waitingForJoinApprove, room?.guestMessageAccessForbidden, room?.mobileOnlyMessageAccess].map(Boolean).join();
}

/**
 * The frame that describes one chat, each section a view of its own. On the chats page it follows the selection; in a
 * user's profile it shows the record that it was given. It holds its record for as long as it shows it.
 */
@View()
export class ChatInfoPanelView extends BaseView<AnyChat | undefined, { isUserProfile?: boolean }> {
  declare private isUserProfile: boolean;
  declare private column?: PanelColumn;
  declare private letGo?: () => void;
  declare private shownRights?: string;

  initialize(): void {
    this.isUserProfile = Boolean(this.options.isUserProfile);
    if (this.model) this.follow(this.model);
    this.$el.toggleClass('info-panel-profile', this.isUserProfile);
    if (!this.isUserProfile) {
      this.column = new PanelColumn(this);
      this.listenTo(eventBus, APP_EVENTS.CHAT_SELECTED, this.handleRoomSelect);
      this.listenTo(eventBus, APP_EVENTS.CALL_CONTACT_SELECTED, this.handleRoomSelect);
    }
    this.listenTo(eventBus, APP_EVENTS.DELETE_ROOM, (room) => this.shows(room) && this.resetModel());
    this.listenTo(eventBus, APP_EVENTS.UPDATE_DIALOG_MODEL, (chat) => this.shows(chat) && this.render());
    // If this brings a new userDetail, the listener set in follow redraws the extension number.
    this.listenTo(channel('socket-channel'), SOCKET_IS_BACK, () => void this.model?.getUserDetail());
  }

  handleRoomSelect(chat?: AnyChat): void {
    if (!chat) return;
    // Selecting the shown chat again changes nothing, unless the record is of another class or
    // hasPersonalChat is true: then the panel is drawn anew even for an equal roomID.
    if (this.shows(chat) && chat.constructor === this.model?.constructor && !chat.hasPersonalChat()) return;
    this.follow(chat);
    this.render();
    this.column?.show();
  }

  /** The element keeps what it shows until the next chat is selected. */
  resetModel(): void {
    if (this.model) this.stopListening(this.model);
    this.model = undefined;
    this.letGo?.();
  }

  render(): this {
    // Subviews go before the element is emptied, because the details frame may sit in the column's
    // wrapper, where emptying this element does not reach it. With the frame gone, the dock is no
    // longer covered.
    this.removeSubviews();
    this.column?.setDockCovered(false);
    const { model: chat, isUserProfile } = this;
    this.$el.empty();
    if (!chat?.roomID) return this;

    // Noted with each drawing, so that followRights compares with what is on screen.
    this.shownRights = rightsIn(chat);
    const shown = shownSections(chat, isUserProfile);
    this.$el.html(infoPanelSettingsTemplate({ ...shown, isUserProfile }));
    this.showTitle(chat);
    this.place('chatDetailsHeaderView', '.js-chat-heading', new InfoPanelHeaderView({ model: chat, isUserProfile }));
    if (shown.notifications) {
      this.place('switchReceiveNotifications', '.js-receive-notifications', createNotificationsSwitch(chat));
    }
    if (shown.details) this.showSections(chat);
    return this;
  }

  /**
   * Reaches the sections through opener. The details are drawn into the frame first and the dock
   * is marked as covered afterwards, which also moves a docked call into its small window. The
   * mark goes again when the frame reports its removal or at the next render.
   */
  showDetailsWrapper(...details: Parameters<ShowDetails>): void {
    this.getSubview<InfoPanelDetailsView>('detailsInfoWrapperView')?.renderSubviewTemplate(...details);
    this.column?.setDockCovered(true);
  }

  closeDetails(): void {
    this.getSubview<InfoPanelDetailsView>('detailsInfoWrapperView')?.handleInfoPanelStateChange();
  }

  @Event('click .js-close-info-panel')
  toggle(): void {
    toggleChatInfoPanel();
  }

  @Event('click .js-cancel-request')
  cancelRequest(): void {
    if (this.model) askToCancelRequest(this.model);
  }

  /**
   * Lets the record go and ends the column, whose scroll listener sits on the document and would
   * outlive this element.
   */
  remove(): this {
    this.resetModel();
    this.column?.end();
    return super.remove();
  }

  /**
   * The check for a model keeps an event without a roomID from matching an empty panel, where both
   * sides would be undefined.
   */
  private shows(room: { roomID?: string | null } | undefined): boolean {
    return this.model !== undefined && room?.roomID === this.model.roomID;
  }

  private follow(chat: AnyChat): void {
    // The new hold is taken before resetModel ends the old one, so a record that is followed twice
    // in a row is not left without a hold in between.
    const letGo = chat.hold();
    this.resetModel();
    this.model = chat;
    this.letGo = letGo;
    // While details are hidden, shownSections answers false for about, link and extension number,
    // so these handlers then place nothing.
    this.listenTo(chat, {
      'change:waitingForJoinApprove': this.followRights,
      'change:extensionNumber change:userDetail': () => this.showExtensionNumber(chat),
      'change:link': () => this.showLink(chat),
      'change:room': () => {
        this.followRights();
        this.showTitle(chat);
        if (chat.previous('room')?.description !== chat.get('room')?.description) this.showAbout(chat);
      },
    });
    // Asked for after the listeners are in place, so that the answer is heard as
    // change:userDetail.
    if (!chat.has('userDetail')) void chat.getUserDetail();
  }

  /**
   * A room change that leaves the three flags alone, such as a new name, keeps the drawn sections.
   * A flipped flag can add or drop several of them at once, so everything is rendered again.
   */
  private followRights(): void {
    if (this.model && rightsIn(this.model) !== this.shownRights) this.render();
  }

  /**
   * The read-only test outweighs chatType: such a chat gets the channel title even if its type is
   * ROOM.
   */
  private showTitle(chat: AnyChat): void {
    const ofRoom = chat.get('chatType') === CHAT_TYPES.ROOM ? 'information-about-group' : 'information';
    const key = chat.isReadOnlyChatWithout() ? 'information-about-channel' : ofRoom;
    this.$('.js-panel-title').text(localizationManager.get(key));
  }

  private showSections(chat: AnyChat): void {
    const frame = new InfoPanelDetailsView({ onDetailsInfoWrapperRemove: () => this.column?.setDockCovered(false) });
    this.registerSubview('detailsInfoWrapperView', frame);
    // In a profile there is no column, so the frame goes into this element.
    (this.column?.el ?? this.el).append(frame.render().el);

    this.showAbout(chat);
    if (shownSections(chat, this.isUserProfile).media) {
      const media = new SharedMediaCountersView({ roomID: chat.roomID, chatModel: chat, ...this.opener() });
      this.place('chatMediaView', '.js-room-media', media);
    }
    this.showLink(chat);
    this.showExtensionNumber(chat);
    this.place('chatSettingsView', '.js-room-settings', new InfoPanelSettingsView({ model: chat, ...this.opener() }));
  }

  private showAbout(model: AnyChat): void {
    const isShown = shownSections(model, this.isUserProfile).about;
    this.place('chatAboutView', '.js-chat-about', isShown && new InfoPanelAboutView({ model, ...this.opener() }));
  }

  private showLink(model: AnyChat): void {
    const isShown = shownSections(model, this.isUserProfile).link;
    // Looked up at the time of the call: on a full drawing the settings section is placed after
    // the link, so a count taken here would be undefined.
    const getRequestsCount = () => this.getSubview<InfoPanelSettingsView>('chatSettingsView')?.getRequestsCount();
    const link = isShown && new InfoPanelLinkView({ model, getRequestsCount });
    this.place('externalLinkView', '.js-link-panel', link);
  }

  private showExtensionNumber(model: AnyChat): void {
    const isShown = shownSections(model, this.isUserProfile).extensionNumber;
    const number = isShown && new InfoPanelExtNumberView({ model });
    this.place('extensionNumberView', '.js-extension-number-panel', number);
  }

  /**
   * Bound, because a method handed over as an option would lose this view as its receiver.
   */
  private opener() {
    return { showDetailsWrapper: this.showDetailsWrapper.bind(this), isUserProfile: this.isUserProfile };
  }

  /** Takes the place of the section of that name; without a new one the holder stays empty. */
  private place(name: string, holder: string, section: ShownView | false): void {
    this.removeSubview(name);
    if (!section) return;
    this.registerSubview(name, section);
    this.$(holder).append(section.el);
    section.render();
  }
}
