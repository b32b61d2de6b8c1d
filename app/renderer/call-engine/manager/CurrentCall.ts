import { IpcConferenceEvent } from '../../../shared/channels/names';
import { WaitingToast } from '../../components/kit/toasts';
import { loginUserManager } from '../../connection/session';
import { channel } from '../../core/bus';
import { pageReload } from '../../core/connectivity';
import { CHAT_TYPES } from '../../core/consts';
import { hostIpc } from '../../core/host';
import { localizationManager } from '../../core/i18n';
import type { ConferenceModel } from '../conference/ConferenceModel';
import { ConferenceStateModel } from '../conference/ConferenceStateModel';
import type { CallRequest, ConferenceWindow } from './CallScreens';
import type { CallPhase } from './callPhase';

/** The call that the user places, hears ringing or is in, one at most, and what others ask about it. */
export abstract class CurrentCall {
  /** Made by the first call, and used by all. */
  conferenceView: ConferenceWindow | null = null;
  conferenceState = new ConferenceStateModel();
  /** While neither the call's request nor its window shows. Devices and network may take seconds. */
  protected readonly connectingSign = new WaitingToast(
    () => localizationManager.get('call-connect'),
    () => this.isUnderWay && this.hangUp(),
  );
  private current: CallPhase = { name: 'idle' };
  private readonly holdReload = pageReload.createHold();

  get phase(): CallPhase {
    return this.current;
  }

  /**
   * The only way from one phase to the next. The reload that the page wishes for when the server is back would cut the call
   * off: it waits. "change" on "call-radio" tells the controls that start calls, also of a call that the server has refused,
   * and the tools of the call, which have nothing to show before the server has made it.
   */
  protected enter<Phase extends CallPhase>(phase: Phase): Phase {
    const { current: left, isCalling: wasCalling, isUnderWay: wasUnderWay, ringingCall: wasRinging } = this;
    const { conference: known } = this;
    this.current = phase;
    if ('timeoutID' in left) clearTimeout(left.timeoutID);
    if ('request' in left && left.request !== this.callRequestView) left.request?.remove();
    if (phase.name === 'idle' || phase.name === 'ringing') this.connectingSign.hide();
    else this.connectingSign.show();
    this.holdReload(this.isCalling);
    if (this.isCalling !== wasCalling || this.conference !== known) channel('call-radio').trigger('change');
    if (this.isUnderWay !== wasUnderWay) hostIpc.send(IpcConferenceEvent.underWay, this.isUnderWay);
    if (this.ringingCall !== wasRinging) channel('call-radio').trigger('ringing');
    return phase;
  }

  get isCalling(): boolean {
    return this.phase.name !== 'idle';
  }

  get conference(): ConferenceModel | null {
    return 'conference' in this.phase ? this.phase.conference : null;
  }

  get callRequestView(): CallRequest | null {
    return ('request' in this.phase && this.phase.request) || null;
  }

  get ringingCall(): ConferenceModel | null {
    return this.phase.name === 'ringing' ? this.phase.conference : null;
  }

  /** Whatever the call is at. */
  protected abstract hangUp(): void;

  resetState(): void {
    this.enter({ name: 'idle' });
  }

  /** "Join the call" may be clicked for the very call that rings. Nothing else starts beside a call. */
  canCall(roomID: string | null | undefined): boolean {
    return !this.isCalling || (this.isRinging && this.conference?.get('roomID') === roomID);
  }

  /** In it, or on the way into it. */
  isInCallOf(roomID: string | null | undefined): boolean {
    const isTaken = this.phase.name === 'answered' || this.phase.name === 'joined';
    return isTaken && Boolean(roomID) && this.conference?.get('roomID') === roomID;
  }

  getActiveCallRoomId(): string | null {
    const isShown = this.conference?.get('active') && this.conferenceView?.isRendered;
    return (isShown && this.conference?.get('roomID')) || null;
  }

  isCallingModal(): boolean {
    const { isCalling, conferenceView, conferenceState } = this;
    // The state still tells of the last call while the next one rings.
    return Boolean(isCalling && conferenceView?.isRendered && conferenceState.get('modal'));
  }

  isCallingSmallModal(): boolean {
    return Boolean(this.conference?.get('active')) && !this.conferenceState.get('modal');
  }

  isCallingFullScreen(): boolean {
    return Boolean(this.conference?.get('active') && this.conferenceState.get('fullScreen'));
  }

  isChatMuted(conference = this.conference): boolean {
    const { typeUnion, targetID, userInitiate } = conference?.attributes ?? {};
    const isRoom = typeUnion === CHAT_TYPES.ROOM || typeUnion === CHAT_TYPES.CHANNEL;
    const chatId = isRoom ? targetID : typeUnion === CHAT_TYPES.PRIVATE ? userInitiate : undefined;
    return loginUserManager.isChatMuted(chatId ?? '');
  }

  /** For the user to take. */
  protected get isRinging(): boolean {
    return Boolean(this.ringingCall?.isIncoming());
  }

  /** The user has asked for it or taken it, and is heard as soon as it connects. */
  private get isUnderWay(): boolean {
    return this.isCalling && !this.isRinging;
  }
}
