import { APP_EVENTS, channel, createEvents } from '../bus';

/** What lies beneath something else takes no keys: its cover makes it inert, or is a dialog, which keeps them to itself. */
const DIALOG = '#main-modal [aria-modal]';
const COVERED = '[inert]';
/** The open info panel takes no keys from the chat. Here it leaves less than half of the messages in sight. */
const SMALL_WINDOW = '(width <= 900px)';
const CLOSED_PANEL = '.info-panel-wrapper--toggle, .info-panel-wrapper--hide';

/** In a narrow window the info panel then lies above the chat, and covers nothing. */
export const isCallDocked = () => document.querySelector('#conference-modal-mode > .conference-modal') !== null;

/** Asked in every frame of a scroll: what is known soonest comes first. */
function isUnderPanel(): boolean {
  const panel = document.getElementById('chat-info-panel');
  return panel !== null && !panel.matches(CLOSED_PANEL) && matchMedia(SMALL_WINDOW).matches && !isCallDocked();
}

/** The messages, and where none are open the page of the chats. */
const findChats = () =>
  document.getElementsByClassName('dialog-chat')[0] ?? document.getElementsByClassName('chat-content')[0];

/** What the user can see of the chats. */
class Attention {
  /** "change" asks everybody who depends on an answer to ask again. */
  readonly events = createEvents();
  private isNobodysWish = false;
  private wasCovered = false;
  /** The window has neither got nor lost the focus since the page's start or an outage. */
  private isFocusOld = true;
  private readonly covers = new MutationObserver(() => this.lookAgain());

  constructor() {
    document.addEventListener('visibilitychange', () => this.tell());
    for (const name of ['focus', 'blur']) {
      window.addEventListener(name, () => {
        this.isFocusOld = false;
        this.tell();
      });
    }
    this.covers.observe(document, { subtree: true, attributeFilter: ['inert'] });
  }

  /** Neither hidden nor covered. The user may still be writing in another window beside it. */
  get isPageInSight(): boolean {
    return !document.hidden && !this.isCovered;
  }

  /**
   * What comes into the open chat is read. Not by a user who has been in another window since the page's start or an outage:
   * no notification has told them of what came before.
   */
  get isReading(): boolean {
    return this.isPageInSight && (document.hasFocus() || !this.isFocusOld);
  }

  noteOutage(): void {
    this.isFocusOld = true;
  }

  /** Their keys go to this window, and no service of the suite hides its dialogs. */
  get seesDialogs(): boolean {
    return document.hasFocus() && !document.getElementById('main-modal')?.hidden;
  }

  /** The window is on the screen, be the chats covered in it or not. */
  get isWindowInSight(): boolean {
    return !document.hidden;
  }

  /** The room that the chats page has open, be it in sight or not. */
  get openRoomID(): string | undefined {
    const state = channel('chats-channel').request(APP_EVENTS.CHATS_STATE_REQUEST);
    return state?.get('activeRoomID') ?? undefined;
  }

  isOpen(roomID: string | null | undefined): boolean {
    return Boolean(roomID) && this.openRoomID === roomID;
  }

  /** The chat is open in front of the user, whose keys go to this page. */
  isLookingAt(roomID: string | null | undefined): boolean {
    return this.isPageInSight && document.hasFocus() && this.isOpen(roomID);
  }

  /** The layer in which the page's dialogs open. */
  readonly followDialogs = (layer: HTMLElement | null): void => {
    if (layer) this.covers.observe(layer, { subtree: true, childList: true });
  };

  /** For whoever covers or uncovers the messages without a dialog and without taking their keys. */
  lookAgain(): void {
    if (this.wasCovered !== this.isCovered) this.tell();
  }

  /** The user has asked for a chat. Whatever covers the chats makes way at "uncover". */
  uncover(): void {
    if (this.isCovered && !this.isNobodysWish) this.events.trigger('uncover');
  }

  /** For a chat that opens by itself: it does so beneath the covers. */
  keepCovered(openChat: () => void): void {
    this.isNobodysWish = true;
    try {
      openChat();
    } finally {
      this.isNobodysWish = false;
    }
  }

  private get isCovered(): boolean {
    return Boolean(findChats()?.closest(COVERED)) || document.querySelector(DIALOG) !== null || isUnderPanel();
  }

  private tell(): void {
    this.wasCovered = this.isCovered;
    this.events.trigger('change');
  }
}

export const attention = new Attention();
