import { ignoreEscape, isInField, takeFocus } from '../../components/focus';
import { type DialogSight, keepInReach } from '../../components/reach';
import { appStateManager } from '../../core/app-state';
import { attention } from '../../core/attention';
import { APP_EVENTS, channel } from '../../core/bus';
import { CHAT_TYPES, PAGE_NAMES, PAGES } from '../../core/consts';
import { router } from '../../core/navigation';
import { CallHistoryChatModel } from '../../records/calls';
import { toggleChatInfoPanel } from '../../records/chats';
import type { CallWindow } from '../window/CallWindow';
import type { CallFocus } from './CallFocus';

const NARROW_WINDOW_PX = 1000;
const DIFFERENT_CHAT_CLASS = 'conference--modal-different';
const CONTAINERS = {
  docked: 'conference-modal-mode',
  small: 'conference-small-mode',
  full: 'conference-full-mode',
};

const isInfoPanelClosed = () => Boolean(appStateManager.state.get('infoPanel')?.get('closed'));

/** The photos or the people of the chat, for instance, lie over the whole panel. */
const isDockCovered = () => Boolean(containerOf('docked')?.matches('.conference--covered'));

/** Where the window lies: docked beside its chat, small in the page's header, or over the whole page. */
export class WindowPlacement {
  /** For as long as a dialog needs its place there. */
  private hasLeftDock = false;
  private letGo?: () => void;

  constructor(
    private readonly callWindow: CallWindow,
    private readonly focus: CallFocus,
  ) {}

  /** In a narrow window the open info panel covers the chat, so a call goes there only by opening it. */
  isModalModeAvailable(): boolean {
    const isWide = window.innerWidth >= NARROW_WINDOW_PX;
    return containerOf('docked') !== null && isWide !== isInfoPanelClosed();
  }

  placeAtStart(): void {
    const { model, state } = this.callWindow;
    if (!model.isPrivate()) {
      this.onFullScreen();
      if (state.get('screenSharingParticipants')?.length) this.callWindow.toggleMosaicVideo(false);
    } else if (this.isModalModeAvailable() && !isDockCovered()) {
      this.onModalScreenWindow();
      this.scrollIntoSight();
    } else {
      this.onSmallScreen();
    }
    this.letGo = keepInReach({
      el: this.callWindow.el,
      find: () => this.findBar(),
      isAtEdge: () => !this.callWindow.state.get('modal'),
      onDialogs: (sight) => this.handleDialogs(sight),
      onCover: (isCovered) => this.callWindow.handleCover(isCovered),
    });
  }

  /** The chat goes, and comes back. So does a call beside it, also one that waits for the end of a dialog. */
  letPageRedraw(): void {
    if (this.callWindow.state.get('modal') || this.hasLeftDock) this.dockInOpenedChat();
  }

  /** The page around the window was drawn anew, and the user has chosen the place long ago. */
  placeAgain(): void {
    const { fullScreen, modal } = this.callWindow.state.attributes;
    if (fullScreen) this.onFullScreen();
    else if (modal && containerOf('docked') && !isInfoPanelClosed()) this.onModalScreenWindow();
    else this.onSmallScreen();
  }

  end(): void {
    this.letGo?.();
    this.forgetDock();
    this.forgetOpenedChat();
    coverPage(false);
    if (this.isAboveChat || containerOf('full')?.contains(this.callWindow.el)) ignoreEscape();
    if (this.isAboveChat) closeColumn();
  }

  /** With the `hook` of a tool the user wants it beside a chat, without one it goes back to where it stood. */
  onModalScreen(hook?: string): void {
    const { model } = this.callWindow;
    const roomID = String(model.get('roomID'));
    const isInChats = router.showParams.currentPage === PAGE_NAMES.CHATS;
    if (containerOf('docked') && (isInChats || !model.hasChat || !hook)) {
      this.onModalScreenWindow();
      if (hook) this.scrollIntoSight();
    } else if (!model.hasChat) {
      this.onSmallScreen();
    } else if (isInChats) {
      this.dockInOpenedChat();
      navigateToRoom(roomID);
    } else {
      this.dockInOpenedChat();
      appStateManager.updateCurrentChatID(roomID);
      router.navigate(`#${PAGES.CHATS}`);
    }
  }

  onModalScreenWindow(): void {
    const container = containerOf('docked');
    if (!container) return;
    if (isInfoPanelClosed()) {
      const focused = document.activeElement;
      toggleChatInfoPanel(false);
      // Over the chat it takes the keys, as if the user had opened it. Who writes here or in a dialog goes on.
      if (focused instanceof HTMLElement) takeFocus(focused, { from: document.body, preventScroll: true });
    }
    this.moveInto(container);
    this.markDifferentChat(container);
    this.setPlacement({ fullScreen: false, modal: true });
    this.callWindow.handleEscapeKeyPressed();
    this.callWindow.renderVideoStream();
    const top = document.getElementById('chat-info-panel')?.getBoundingClientRect().top ?? 0;
    this.callWindow.$('.conference-backwards').css('top', `calc(${top}px - 18px)`);
  }

  onSmallScreen(): void {
    this.forgetDock();
    const container = containerOf('small');
    if (!container || container.contains(this.callWindow.el)) return;
    const { isAboveChat } = this;
    this.moveInto(container);
    this.setPlacement({ fullScreen: false, modal: false });
    channel('group-media').trigger(APP_EVENTS.CHATS_MEDIA_VIEW_UPDATE);
    this.callWindow.handleEscapeKeyPressed();
    this.callWindow.renderVideoStream();
    if (isAboveChat) closeColumn();
  }

  onFullScreen(): void {
    this.forgetOpenedChat();
    const container = containerOf('full');
    if (container) {
      const { isAboveChat } = this;
      this.moveInto(container);
      this.callWindow.state.set({ modal: false, fullScreen: true });
      this.callWindow.renderVideoStream();
      if (isAboveChat) closeColumn();
    }
    if (this.callWindow.model.get('typeUnion') !== CHAT_TYPES.PRIVATE) this.callWindow.stopToggleAnimation();
  }

  toggleModal(hook?: string): void {
    this.callWindow.toggleVideoBorder(false);
    if (this.callWindow.state.get('modal')) {
      this.onSmallScreen();
      return;
    }
    this.onModalScreen(hook);
    channel('group-media').trigger(APP_EVENTS.CHATS_MEDIA_VIEW_UPDATE, { disabled: true });
  }

  handleRoomChange(): void {
    if (!this.callWindow.state.get('modal')) return;
    const container = containerOf('docked');
    if (container && appStateManager.getCurrentChat()) this.markDifferentChat(container);
    else this.onSmallScreen();
  }

  handleInfoPanelStateChange(): void {
    if (isInfoPanelClosed() && this.callWindow.isRendered && this.callWindow.state.get('modal')) this.onSmallScreen();
  }

  /**
   * The call has moved to another chat, which opens beneath it. Not in the place of a chat in sight, or of a search: somebody
   * else has moved the call, and what is begun there would go on in the group.
   */
  goToCalls(): void {
    if ((attention.openRoomID || isInField()) && !this.callWindow.state.get('fullScreen')) {
      this.handleRoomChange();
      return;
    }
    const roomID = String(this.callWindow.model.get('roomID'));
    if (/^#(chats|calls)/.test(location.hash)) {
      attention.keepCovered(() => navigateToRoom(roomID));
    } else {
      appStateManager.updateCurrentChatID(roomID);
      router.navigate(`#${PAGES.CHATS}`);
    }
  }

  /** The user has asked for a chat, and the call lies over it. */
  uncoverChats(): void {
    if (this.callWindow.state.get('fullScreen')) this.onSmallScreen();
  }

  /** Over the whole page dialogs have their place below the tools. */
  private findBar(): HTMLElement | null {
    const { el, state } = this.callWindow;
    return state.get('fullScreen') ? el.querySelector('.js-conference-header') : el;
  }

  private handleDialogs(sight: DialogSight): void {
    const { state } = this.callWindow;
    if (sight === 'none') this.returnToDock();
    // In full video a click on the picture would bring them back, and the dialog covers it.
    else if (!state.get('isToolsVisible')) this.callWindow.toggleConferenceTools();
    if (sight === 'none' || !state.get('modal')) return;
    // Nobody can scroll the column under a dialog.
    if (sight === 'over') this.leaveDock();
    else this.scrollIntoSight();
  }

  /** The column around the dock may have been scrolled. */
  private scrollIntoSight(): void {
    this.callWindow.el.scrollIntoView({ block: 'nearest' });
  }

  private leaveDock(): void {
    const dock = containerOf('docked');
    const height = dock?.offsetHeight;
    this.onSmallScreen();
    this.hasLeftDock = true;
    // What lies below stays where it is: the focus comes back there with the end of the dialog.
    if (dock) dock.style.minHeight = `${height}px`;
  }

  private returnToDock(): void {
    const { modal, fullScreen } = this.callWindow.state.attributes;
    const isWaiting = this.hasLeftDock && !modal && !fullScreen;
    this.forgetDock();
    if (isWaiting && this.isModalModeAvailable() && !isDockCovered()) this.onModalScreenWindow();
  }

  private forgetDock(): void {
    this.hasLeftDock = false;
    containerOf('docked')?.style.removeProperty('min-height');
  }

  /** The chat may have to be fetched. When it is open, its view says so, and the window goes there. */
  private dockInOpenedChat(): void {
    appStateManager.state.set('modalConference', true);
  }

  /** A slow server may open it when the user has long wished for another place, or is in the next call. */
  private forgetOpenedChat(): void {
    appStateManager.state.unset('modalConference');
  }

  /** In a narrow window the column is no more than the place of a docked call. Without it, it would cover the chat. */
  private get isAboveChat(): boolean {
    const isDocked = Boolean(containerOf('docked')?.contains(this.callWindow.el));
    return isDocked && window.innerWidth <= NARROW_WINDOW_PX && !isDockCovered();
  }

  private setPlacement(placement: { fullScreen: boolean; modal: boolean }): void {
    this.callWindow.state.set({ ...placement, ...this.callWindow.disableTemporaryMicrophone() });
  }

  private markDifferentChat(container: Element): void {
    const chat = appStateManager.getCurrentChat();
    const isDifferent =
      chat instanceof CallHistoryChatModel || chat?.get('roomID') !== this.callWindow.model.get('roomID');
    container.classList.toggle(DIFFERENT_CHAT_CLASS, isDifferent);
  }

  private moveInto(container: Element): void {
    const { el } = this.callWindow;
    const focused = el.contains(document.activeElement) ? (document.activeElement as HTMLElement) : null;
    // At once, not taken out first: a picture that leaves the document for a turn stands still.
    container.replaceChildren(el);
    container.classList.remove(DIFFERENT_CHAT_CLASS);
    coverPage(container === containerOf('full'));
    takeFocus(focused, { preventScroll: true });
    this.callWindow.reviveAfterEmptying();
    if (focused) this.focus.keep();
  }
}

/** It was the call's place alone. As it slides away, it would lie over the chat. */
function closeColumn(): void {
  toggleChatInfoPanel(true, { isAtOnce: true });
}

function containerOf(placement: keyof typeof CONTAINERS): HTMLElement | null {
  return document.getElementById(CONTAINERS[placement]);
}

/** The keyboard must not reach what lies beneath the full page. */
function coverPage(isCovered: boolean): void {
  const container = containerOf('full');
  for (const part of container?.parentElement?.children ?? []) {
    if (part !== container) part.toggleAttribute('inert', isCovered);
  }
}

function navigateToRoom(roomID: string): void {
  channel('chats-channel').trigger(APP_EVENTS.ROOM_NAVIGATE_REQUEST, { roomID });
}
