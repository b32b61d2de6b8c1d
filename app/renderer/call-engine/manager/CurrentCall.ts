import { loginUserManager } from '../../connection/session';
import { channel } from '../../core/bus';
import { pageReload } from '../../core/connectivity';
import { CHAT_TYPES } from '../../core/consts';
import type { ConferenceModel } from '../conference/ConferenceModel';
import type { ConferenceStateModel } from '../conference/ConferenceStateModel';
import type { CallRequest, ConferenceWindow } from './CallScreens';
import { ConnectingSign } from './ConnectingSign';

/** The call that the user places, hears ringing or is in, one at most, and what others ask about it. */
export class CurrentCall {
  conference: ConferenceModel | null = null;
  callRequestView: CallRequest | null = null;
  /** Made by the first call, and used by all. */
  conferenceView: ConferenceWindow | null = null;
  declare conferenceState: ConferenceStateModel;
  protected endedCalls = 0;
  /** On either side, also before the server has confirmed it or the window is open. */
  protected isAnswered = false;
  /** The room to which a call is being placed, until the server has made it. */
  protected placedRoomID?: string | null;
  protected readonly connectingSign = new ConnectingSign();
  private hasCall = false;
  private readonly holdReload = pageReload.createHold();

  /**
   * The reload that the page wishes for when the server is back would cut the call off. It waits. "change" on "call-radio"
   * tells the controls that start calls, also of a call that the server has refused to make.
   */
  set isCalling(isCalling: boolean) {
    if (isCalling === this.hasCall) return;
    this.hasCall = isCalling;
    this.holdReload(isCalling);
    channel('call-radio').trigger('change');
  }

  get isCalling(): boolean {
    return this.hasCall;
  }

  resetState(): void {
    this.endedCalls++;
    this.connectingSign.hide();
    this.isCalling = false;
    this.conference = null;
    this.callRequestView = null;
    this.isAnswered = false;
    this.placedRoomID = undefined;
  }

  /** "Join the call" may be clicked for the very call that rings. Nothing else starts beside a call. */
  canCall(roomID: string | null | undefined): boolean {
    return !this.isCalling || (this.isRinging && this.conference?.get('roomID') === roomID);
  }

  /** In it, or on the way into it. */
  isInCallOf(roomID: string | null | undefined): boolean {
    return this.isCalling && this.isAnswered && Boolean(roomID) && this.conference?.get('roomID') === roomID;
  }

  getActiveCallRoomId(): string | null {
    const isShown = this.isCalling && this.conference?.get('active') && this.conferenceView?.isRendered;
    return (isShown && this.conference?.get('roomID')) || null;
  }

  isCallingModal(): boolean {
    const { isCalling, conferenceView, conferenceState } = this;
    // The state still tells of the last call while the next one rings.
    const isShown = isCalling && conferenceView?.isRendered;
    return Boolean(isShown && conferenceView?.isModalModeAvailable() && conferenceState.get('modal'));
  }

  isCallingSmallModal(): boolean {
    return this.isCalling && Boolean(this.conference?.get('active')) && !this.conferenceState.get('modal');
  }

  isCallingFullScreen(): boolean {
    return this.isCalling && Boolean(this.conference?.get('active') && this.conferenceState.get('fullScreen'));
  }

  isChatMuted(): boolean {
    const { typeUnion, targetID, userInitiate } = this.conference?.attributes ?? {};
    const isRoom = typeUnion === CHAT_TYPES.ROOM || typeUnion === CHAT_TYPES.CHANNEL;
    const chatId = isRoom ? targetID : typeUnion === CHAT_TYPES.PRIVATE ? userInitiate : undefined;
    return loginUserManager.isChatMuted(chatId ?? '');
  }

  protected markAnswered(): void {
    this.isAnswered = true;
    this.conference?.trigger('answered', this.conference);
  }

  /** For the user to take. Controls ask at the first "change", when there is no call request yet. */
  protected get isRinging(): boolean {
    return this.isCalling && !this.isAnswered && Boolean(this.conference?.isIncoming());
  }
}
