import { giveBack, isFocusLost, keyboardHolder, takeFocus } from '../../components/focus';
import { claimKey, type KeyClaim } from '../../components/view';
import { APP_EVENTS, channel, createEvents, eventBus } from '../../core/bus';
import { getCallManager } from '../../records/calls';
import { isInfoPanelOverChat, toggleChatInfoPanel } from '../../records/chats';

const PLACEHOLDER_ID = 'conference-modal-empty';
/** On the dock while details lie over it, or are about to. The call's window looks there, too. */
const COVERED_CLASS = 'conference--covered';
/** The tools lie at the lower edge of the dock, and a call without them in reach is out of sight. */
const TOOLS_PX = 90;

/** The column of the chats page around the panel: whether it is open, and the dock of a running call at its top. */
export class PanelColumn {
  private readonly listener = createEvents();
  private readonly ended = new AbortController();
  private readonly state = channel('app-channel').request(APP_EVENTS.APP_INFO_PANEL_STATE_REQUEST);
  private wasScrolled = false;
  private escape?: KeyClaim;
  /** What had the keyboard before the column covered the dialog. */
  private opener?: Element | null;

  /** The main area may draw its markup anew, so the column is looked up from the panel each time. */
  constructor(private readonly panel: { el: Element; closeDetails(): void }) {
    const { signal } = this.ended;
    this.listener.listenTo(this.state, 'change:closed', (_state, _closed, { isAtOnce }) => this.handleToggle(isAtOnce));
    this.listener.listenTo(eventBus, APP_EVENTS.CONFERENCE_END, () => this.placeholder?.remove());
    this.listener.listenTo(eventBus, `${APP_EVENTS.GO_TO_MESSAGE} ${APP_EVENTS.REPLY_MESSAGE}`, () =>
      this.uncoverChat(),
    );
    this.listener.listenTo(channel('group-media'), APP_EVENTS.CHATS_MEDIA_VIEW_UPDATE, () => this.handleCallMove());
    document.addEventListener('scroll', ({ target }) => this.handleScroll(target), { signal, capture: true });
  }

  get el(): Element | null {
    return this.panel.el.closest('.info-panel-wrapper');
  }

  /** For a newly shown chat. */
  show(): void {
    this.uncoverChat();
    this.setLook(this.isClosed ? 'toggle' : undefined);
    // Even a scroll that moves nothing would lay out a chat that is only half built.
    if (this.wasScrolled) this.el?.querySelector('.info-panel')?.scrollTo(0, 0);
    this.wasScrolled = false;
  }

  /** A call leaves a dock that the details cover, and comes back while they do only if the user wants it there. */
  setDockCovered(isCovered: boolean): void {
    this.dock?.classList.toggle(COVERED_CLASS, isCovered);
    if (isCovered && getCallManager().isCallingModal()) moveCallWindow();
  }

  end(): void {
    this.listener.stopListening();
    this.ended.abort();
    this.escape?.release();
  }

  private get isClosed(): boolean {
    return Boolean(this.state?.get('closed'));
  }

  private get isDockCovered(): boolean {
    return Boolean(this.dock?.classList.contains(COVERED_CLASS));
  }

  private get dock(): Element | null | undefined {
    return this.el?.querySelector('#conference-modal-mode');
  }

  private get placeholder(): Element | null | undefined {
    return this.dock?.querySelector(`#${PLACEHOLDER_ID}`);
  }

  /** What the user goes to, and the field in which they answer, must not stay under the column. */
  private uncoverChat(): void {
    if (!this.isClosed && isInfoPanelOverChat()) toggleChatInfoPanel(true);
  }

  /** Over the dialog it has the keys until it closes, and Escape closes it before the chat. */
  private handleToggle(isAtOnce?: boolean): void {
    const closedLook = isAtOnce ? 'toggle' : 'hide';
    this.setLook(this.isClosed ? closedLook : 'show');
    this.escape?.release();
    this.escape = undefined;
    if (this.isClosed) {
      if (isFocusLost()) giveBack(this.opener);
      this.opener = undefined;
      return;
    }
    if (!isInfoPanelOverChat()) return;
    this.opener = keyboardHolder();
    const close = this.el?.querySelector<HTMLElement>('.js-close-info-panel > .ui-icon-button');
    takeFocus(close, { from: document.body, preventScroll: true });
    this.escape = claimKey('escape', 'infoPanel', () => toggleChatInfoPanel(true));
  }

  private setLook(look?: 'toggle' | 'show' | 'hide'): void {
    for (const name of ['toggle', 'show', 'hide'])
      this.el?.classList.toggle(`info-panel-wrapper--${name}`, name === look);
  }

  /** Beneath the details nobody would see that camera and microphone are on: they make way. */
  private handleCallMove(): void {
    const isDocked = !this.isClosed && getCallManager().isCallingModal();
    this.dock?.classList.toggle('conference--borderless', isDocked);
    if (!isDocked || !this.isDockCovered) return;
    this.setDockCovered(false);
    this.panel.closeDetails();
  }

  /** Hears of every scroll in the page, and so asks nothing more of those elsewhere. */
  private handleScroll(area: EventTarget | null): void {
    if (!(area instanceof Element) || !area.matches('.info-panel')) return;
    this.wasScrolled = true;
    this.watchDock(area);
  }

  /** A call that is scrolled out of sight floats, and comes back with its dock. */
  private watchDock(area: Element): void {
    const manager = getCallManager();
    // A call that only rings has no window yet.
    const isShown = manager.isCallingModal() || manager.isCallingSmallModal();
    // In a narrow window the column has no dock beside its sections: a call there would take their place.
    if (!isShown || this.isDockCovered || isInfoPanelOverChat()) return;
    const { dock } = this;
    if (area !== dock?.parentElement) return;

    const { bottom, height } = dock.getBoundingClientRect();
    const isInSight = bottom - Math.min(height, TOOLS_PX) >= area.getBoundingClientRect().top;
    const { scrollTop } = area;
    if (isInSight ? manager.isCallingSmallModal() : manager.isCallingModal()) moveCallWindow();
    if (isInSight || dock.firstElementChild) return;
    dock.append(Object.assign(document.createElement('div'), { id: PLACEHOLDER_ID }));
    // For a moment the dock was empty, which may have pulled the position up.
    area.scrollTop = Math.max(area.scrollTop, scrollTop);
  }
}

/** From the dock into its small window, or back. */
function moveCallWindow(): void {
  channel('app-channel').trigger(APP_EVENTS.APP_MODAL_CALL_VIEW);
}
