import { keepFocus } from '../../components/focus';
import { View } from '../../components/view';
import { loginUserManager } from '../../connection/session';
import { appStateManager } from '../../core/app-state';
import { APP_EVENTS, channel, eventBus } from '../../core/bus';
import { CHAT_TYPES, MIN_SERVER_VERSION } from '../../core/consts';
import { compareAvailabilityFeatures } from '../../core/helpers';
import { Event } from '../../core/mvc';
import conferenceToolsControlTemplate from './conferenceToolsControlTemplate.hbs';
import { openModeMenu } from './openModeMenu';
import { ToolsView } from './ToolsView';

type Placement =
  | typeof APP_EVENTS.APP_MODAL_CALL_VIEW
  | typeof APP_EVENTS.APP_COLLAPSE_CALL_VIEW
  | typeof APP_EVENTS.APP_EXPAND_CALL_VIEW;

const DISABLED = 'conference-tools__link--disabled';

/** Where the call's window stands, and how it shows people. The window itself carries the requests out. */
@View()
export class ControlToolsView extends ToolsView {
  /** Nothing until the user or the room has said so. */
  declare private isHideUsersWithoutAudioVideo?: boolean;
  declare private hasNewMessages?: boolean;
  declare private isNobodyVisible?: boolean;

  initialize(): void {
    const { state } = this;
    this.listenTo(state, 'change:fullScreen change:modal', this.showPlacement);
    this.listenTo(state, 'change:isMosaicVideo', this.showMosaic);
    this.listenTo(state, 'change:isFullVideo', this.showFullVideo);
    this.listenTo(appStateManager.state, 'change:chat', this.onPinBtnStyleChange);
    this.listenTo(
      channel('app-channel'),
      APP_EVENTS.IS_VISIBLE_CONFERENCE_PARTICIPANTS,
      this.handleMosaicIconAvailable,
    );
    this.listenTo(eventBus, APP_EVENTS.NEW_MESSAGE, this.handleNewMessage);
    this.listenTo(eventBus, APP_EVENTS.READ_MESSAGES, this.handleReadMessages);
  }

  render(): this {
    const data = {
      isMosaicHidden: true,
      expandTooltipValue: this.textOf('expand'),
      pinTooltipValue: this.textOf('pin'),
      mosaicTooltipValue: this.textOf('mosaic'),
      fullScreenTooltipValue: this.textOf('fullScreen'),
    };
    keepFocus(this.el, () => this.$el.html(conferenceToolsControlTemplate(data)));
    this.showMosaic();
    this.showPlacement();
    this.showFullVideo();
    this.showMessageBadge(this.hasNewMessages);
    this.handleMosaicIconAvailable(this.isNobodyVisible);
    return this;
  }

  @Event(`click .js-tools-mosaic:not(.${DISABLED})`)
  toggleMosaicVideo({ currentTarget }: JQuery.TriggeredEvent): void {
    if (!this.hasModeMenu) {
      eventBus.trigger(APP_EVENTS.CALL_TOOLS_TOGGLE_MOSAIC);
      return;
    }
    openModeMenu(currentTarget, this.isHiding, (isHiding) => {
      this.isHideUsersWithoutAudioVideo = isHiding;
      eventBus.trigger(APP_EVENTS.CALL_TOOLS_TOGGLE_HIDE_PARTICIPANTS, isHiding);
    });
  }

  @Event('click .js-tools-full-screen')
  toggleFullScreen(): void {
    this.options.hint.remove();
    eventBus.trigger(APP_EVENTS.CALL_TOOLS_TOGGLE_FULL_SCREEN, null, true);
  }

  @Event('click .js-tools-modal')
  dock(): void {
    this.toggleModal('.js-tools-modal');
  }

  @Event('click .js-tools-pin')
  pin(): void {
    this.toggleModal('.js-tools-pin');
  }

  @Event('click .js-tools-collapse')
  onSmallScreen(): void {
    this.requestPlacement(APP_EVENTS.APP_COLLAPSE_CALL_VIEW);
  }

  @Event('click .js-tools-expand')
  onFullScreen(): void {
    this.requestPlacement(APP_EVENTS.APP_EXPAND_CALL_VIEW);
  }

  /** Also after the info panel has opened: a docked call stands in it. */
  showPlacement(): void {
    const isFull = Boolean(this.state.get('fullScreen'));
    const hookOf = (item: string, whenFull: string, otherwise: string) => {
      const link = this.find(item)?.querySelector('.conference-tools__link');
      link?.classList.toggle(whenFull, isFull);
      link?.classList.toggle(otherwise, !isFull);
    };
    this.onChangeState('expand');
    this.onChangeState('pin', 'min');
    hookOf('expand', 'js-tools-modal', 'js-tools-expand');
    hookOf('min', 'js-tools-collapse', 'js-tools-pin');
    this.showMosaicTool();
    this.onPinBtnStyleChange();
  }

  /** An administrator has changed it for everybody. From then on it holds, whatever the user chose before. */
  hideAsRoomDoes(): void {
    this.isHideUsersWithoutAudioVideo = undefined;
    eventBus.trigger(APP_EVENTS.CALL_TOOLS_TOGGLE_HIDE_PARTICIPANTS, this.isHiding);
  }

  private get hasModeMenu(): boolean {
    const isPrivate = this.state.get('chatModel')?.getChatType() === CHAT_TYPES.PRIVATE;
    return !isPrivate && !this.model.isConferenceCall() && this.model.hasChat;
  }

  private get isHiding(): boolean {
    const chat = this.state.get('chatModel');
    const isOffered = compareAvailabilityFeatures(MIN_SERVER_VERSION.HIDE_PARTICIPANTS_REGULAR_CALL);
    return this.isHideUsersWithoutAudioVideo ?? Boolean(isOffered && chat?.get('room')?.hideUsersWithoutAudioVideo);
  }

  private toggleModal(hook: string): void {
    this.requestPlacement(APP_EVENTS.APP_MODAL_CALL_VIEW, hook);
  }

  private requestPlacement(event: Placement, hook?: string): void {
    this.options.hint.remove();
    channel('app-channel').trigger(event, hook);
  }

  private showMosaic(): void {
    this.onChangeState('mosaic', 'mosaic', this.state.get('isMosaicVideo') ?? false);
  }

  private showFullVideo(): void {
    const isFullVideo = Boolean(this.state.get('isFullVideo'));
    this.onChangeState('fullScreen', 'full-screen', isFullVideo);
    this.showMosaicTool();
  }

  private showMosaicTool(): void {
    const tool = this.find('mosaic');
    if (tool) tool.hidden = !this.state.get('fullScreen') || Boolean(this.state.get('isFullVideo'));
  }

  /** The call can stand beside a chat only while one is open. */
  private onPinBtnStyleChange(): void {
    const isDisabled = !appStateManager.getCurrentChat();
    this.$('.conference-tools__item--min .svg-icon__switch-to-modal').each((_index, icon) => {
      icon.classList.toggle('svg-icon__switch-to-modal--disabled', isDisabled);
    });
  }

  /** Without anybody to see there is only one layout. The menu stays, because it may be what hides them. */
  private handleMosaicIconAvailable(isNobodyVisible = false): void {
    this.isNobodyVisible = isNobodyVisible;
    const isDisabled = isNobodyVisible && !this.hasModeMenu;
    this.$('.js-tools-mosaic').toggleClass(DISABLED, isDisabled).attr('aria-disabled', String(isDisabled));
  }

  private handleNewMessage({ roomID, userID }: { roomID?: string; userID?: string }): void {
    if (roomID === this.model.roomID && userID !== loginUserManager.getUserId()) this.showMessageBadge(true);
  }

  private handleReadMessages({ roomID, unreadCount }: { roomID?: string; unreadCount?: number | null }): void {
    if (roomID === this.model.roomID && Number(unreadCount ?? -1) >= 0) this.showMessageBadge(false);
  }

  private showMessageBadge(hasNewMessages = false): void {
    this.hasNewMessages = hasNewMessages;
    this.$('.js-message-notification').prop('hidden', !hasNewMessages);
  }
}
