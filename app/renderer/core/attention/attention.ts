import { APP_EVENTS, channel, createEvents } from '../bus';

/** What can lie over the chats while the page itself shows: a call in full size, a service of the suite. */
type Cover = 'call' | 'service';

/** What the user can see of the chats. */
class Attention {
  /** "change" asks everybody who depends on an answer to ask again. */
  readonly events = createEvents();
  private readonly covers = new Set<Cover>();
  private isNobodysWish = false;

  constructor() {
    document.addEventListener('visibilitychange', () => this.tell());
    for (const name of ['focus', 'blur']) window.addEventListener(name, () => this.tell());
  }

  /** Neither hidden nor covered. The user may still be writing in another window beside it. */
  get isPageInSight(): boolean {
    return !document.hidden && this.covers.size === 0;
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

  /** Whatever covers the chats says so here, and when it has gone. */
  setCover(cover: Cover, isThere: boolean): void {
    if (isThere === this.covers.has(cover)) return;
    if (isThere) this.covers.add(cover);
    else this.covers.delete(cover);
    this.tell();
  }

  /** The user has asked for a chat. Whatever covers the chats makes way at "uncover". */
  uncover(): void {
    if (this.covers.size > 0 && !this.isNobodysWish) this.events.trigger('uncover');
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

  private tell(): void {
    this.events.trigger('change');
  }
}

export const attention = new Attention();
