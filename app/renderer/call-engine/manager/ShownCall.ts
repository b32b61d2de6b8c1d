import { holdKeysFor } from '../../components/focus';
import type { ShownView } from '../../components/view';
import { loggable, timeStamp } from '../../connection/logging';
import { type ClientEvent, outbox, type SocketIOManager } from '../../connection/socket';
import { tell } from '../../core/alerts';
import { APP_EVENTS, eventBus } from '../../core/bus';
import { CONFERENCE_STATE } from '../../core/consts';
import { localizationManager } from '../../core/i18n';
import { log as pageLog } from '../../core/logging';
import type { OutgoingCall } from '../../records/calls';
import { loginByLinkState } from '../../records/rooms';
import type { ConferenceModel } from '../conference/ConferenceModel';
import { type CallRequest, callScreens } from './CallScreens';
import { CurrentCall } from './CurrentCall';
import type { Answered, CallPhase } from './callPhase';
import { ownStatusIn } from './ownPlace';
import { showRecordingNotice } from './recordingNotice';

const REQUEST_LIMIT_MS = 20_000;
/** By then servers have mostly ended a call that nobody takes. */
const RINGING_CHECK_MS = 50_000;

export type CallRoom = { roomID?: string | null };

/** Tells users who look elsewhere that somebody calls, for as long as it rings. */
export interface CallNotifier {
  handleIncomingCallRequest(conference: ConferenceModel): void;
}

/**
 * The current call on the screen: first its request, then its window, and the notices beside them. It stays silent about
 * a call that has ended while something was awaited: then the phase is another.
 */
export abstract class ShownCall extends CurrentCall {
  settingsMainView?: ShownView;
  /** The windows open one after another. */
  conferenceChainPromise: Promise<void> = Promise.resolve();
  declare protected socketIOManager: SocketIOManager;
  declare protected notificationManager?: CallNotifier;
  protected log = pageLog;

  showCallRequest(conference = this.conference): void {
    if (!conference) return;
    const { CallRequestView } = callScreens();
    const request = new CallRequestView({ model: conference, onClose: () => this.handleClosedRequest() });
    request.once('answer', () => this.markAnswered(conference, request));
    const refuse = () => {
      this.log.debug(`Remove incoming conference ${conference.id} request by timeout${timeStamp()}`);
      request.close();
    };
    const isLimited = conference.isIncoming() && !conference.isPrivate();
    const timeoutID = isLimited
      ? setTimeout(refuse, REQUEST_LIMIT_MS)
      : setInterval(() => void this.checkRinging(), RINGING_CHECK_MS);
    this.enter({ name: 'ringing', conference, request, timeoutID });

    void this.prepareWindow();
    request.render();
    if (conference.isIncoming()) this.notificationManager?.handleIncomingCallRequest(conference);
    // The question that a link has left open is not asked again after a call.
    if ('isJoinGroupByLinkCompleted' in loginByLinkState.read()) {
      loginByLinkState.merge({ isJoinGroupByLinkCompleted: true, chatModel: undefined, linkUrl: undefined });
    }
  }

  /** Ends it when the server does, also when its word has gone by unheard. */
  protected abstract checkRinging(): Promise<void>;

  /**
   * While the call rings or is asked for. A slow line brings the first orders right behind the answer, and only a window
   * that is there begins to hear in the same turn.
   */
  protected async prepareWindow(): Promise<void> {
    try {
      const ConferenceView = await callScreens().loadConferenceView();
      this.conferenceView ??= new ConferenceView({ conferenceState: this.conferenceState });
    } catch (error) {
      this.log.warn(`The call's window is not ready yet, error: ${loggable(error)}`);
    }
  }

  /** Somebody has taken the call. */
  protected markAnswered(conference: ConferenceModel, request?: CallRequest): void {
    this.enter({ name: 'answered', conference, request, statusBefore: ownStatusIn(conference.attributes) });
    this.limitAnswer(outbox.has(isAnswerTo(conference)) ? RINGING_CHECK_MS : REQUEST_LIMIT_MS);
    conference.trigger('answered', conference);
  }

  /**
   * Once it has left, the server has as long to confirm it as a group has to answer. Before, it waits for the line for as
   * long as the call may ring.
   */
  protected limitAnswer(limitMs = REQUEST_LIMIT_MS): void {
    const { phase } = this;
    if (phase.name !== 'answered') return;
    clearTimeout(phase.timeoutID);
    phase.timeoutID = setTimeout(() => this.handleUnconfirmedAnswer(phase), limitMs);
  }

  private handleUnconfirmedAnswer(phase: Answered): void {
    const { conference, isTakenElsewhere } = phase;
    this.log.debug(`The answer to conference ${conference.id} is not confirmed${timeStamp()}`);
    this.sayGoodbye('conference_exit');
    this.closeCall(isTakenElsewhere ? CONFERENCE_STATE.talking : conference.statusWithoutMe());
    if (!isTakenElsewhere) this.showAnswerFailure();
  }

  /**
   * An answer that has left may still arrive, and the others would talk to nobody: the farewell goes behind it. One that
   * waits for the line is taken back. A call that another device has taken is not this one's to leave. Answers the status
   * that the call has from then on.
   */
  private sayGoodbye(command: string): number {
    const { phase } = this;
    if (phase.name === 'answered' && phase.isTakenElsewhere) return CONFERENCE_STATE.talking;
    if (phase.name === 'answered' && (this.takeBackAnswer(phase) || phase.isHeldBack)) {
      phase.conference.reject();
      return phase.conference.statusWithoutMe();
    }
    this.emit(command);
    return CONFERENCE_STATE.finishing;
  }

  protected showAnswerFailure(): void {
    const text = (key: string) => localizationManager.get(key);
    this.showConfirmationView(text('unexpected-error'), text('unexpected-error-call'));
  }

  /** Answers whether it was still waiting for the line. */
  protected takeBackAnswer({ conference }: Answered): boolean {
    const isWaiting = outbox.has(isAnswerTo(conference));
    outbox.remove(isAnswerTo(conference));
    return isWaiting;
  }

  openConferenceView(): void {
    const { phase } = this;
    this.conferenceChainPromise = this.conferenceChainPromise
      .then(() => this.openWindow(phase))
      // The next call's window waits for this.
      .catch((error) => this.log.error(`The call's window failed, error: ${loggable(error)}`));
  }

  private async openWindow(answered: CallPhase): Promise<void> {
    this.log.debug(`openConferenceView, ${Boolean(this.conferenceView?.isRendered)}${timeStamp()}`);
    if (answered.name !== 'answered' || this.phase !== answered) return;
    const { conference, request } = answered;
    const joined = this.enter({ name: 'joined', conference });
    const hasEnded = () => this.phase !== joined;
    try {
      if (!this.conferenceView) {
        const ConferenceView = await callScreens().loadConferenceView();
        this.conferenceView ??= new ConferenceView({ conferenceState: this.conferenceState });
      }
      if (!hasEnded()) {
        await this.conferenceView.initConference({ model: conference, isCallAnswer: request !== undefined });
      }
      if (hasEnded()) {
        this.removeWindow();
        return;
      }
      this.conferenceView.render();
      this.connectingSign.hide();
      conference.set({ active: true });
      eventBus.trigger(APP_EVENTS.CONFERENCE_START, conference);
      if (conference.get('recording')) this.showConferenceRecordingModal();
    } catch (error) {
      if (hasEnded()) {
        this.removeWindow();
      } else {
        this.log.error(`Conference rendering failed, error: ${loggable(error)}`);
        this.finishConference(conference.attributes);
      }
    }
  }

  showConferenceRecordingModal(): void {
    const { phase } = this;
    if (phase.name === 'joined') void showRecordingNotice(() => this.finishConference(phase.conference.attributes));
  }

  finishConference({ roomID }: CallRoom): void {
    this.end('conference_exit', roomID);
  }

  cancelConference({ roomID }: CallRoom): void {
    this.end('conference_cancel', roomID);
  }

  private end(command: string, roomID: CallRoom['roomID']): void {
    if (!this.conference || (this.conference.get('roomID') ?? null) !== (roomID ?? null)) return;
    // Nobody can leave a call that they are not in: the caller would wait on, and a dialled one might ring on.
    if (this.phase.name === 'ringing') {
      this.phase.request.close();
      return;
    }
    this.closeCall(this.sayGoodbye(command));
  }

  /** Sends nothing: whoever calls it has told the server, or has it from there. */
  closeCall(status: number = CONFERENCE_STATE.finishing): void {
    const { conference } = this;
    this.removeWindow();
    // First: whatever follows the record asks whether the user is in the call.
    this.resetState();
    conference?.set({ active: false, status });
    // Without a line no word of the server's does it, and whoever joins again would neither see nor hear them.
    conference?.members.reset();
    eventBus.trigger(APP_EVENTS.CONFERENCE_END);
  }

  /** The call ends whatever becomes of its window. One that has failed here is not used again. */
  private removeWindow(): void {
    try {
      this.conferenceView?.remove();
    } catch (error) {
      this.log.error(`The call's window was not removed cleanly, error: ${loggable(error)}`);
      this.conferenceView = null;
    }
  }

  /** The button may have been pressed in the moment in which the call was taken: then the user leaves it, and says so. */
  private handleClosedRequest(): void {
    if (this.phase.name === 'answered') this.finishConference(this.phase.conference.attributes);
    else this.leaveRinging();
  }

  /** A group call that the user does not take rings no longer here, and goes on without them. */
  protected leaveRinging(): void {
    const { conference } = this;
    this.resetState();
    if (conference?.isIncoming() && !conference.isPrivate()) conference.set({ status: CONFERENCE_STATE.talking });
  }

  changeRoute(): void {
    if (this.isCalling && this.conferenceView?.isRendered) this.conferenceView.onSmallScreen();
  }

  toggleNewGroup(isOpen: boolean): void {
    if (this.isCalling && this.conferenceView?.isRendered) this.conferenceView.toggleNewGroup(isOpen);
  }

  handleLanguageChange(): void {
    if (this.isCalling && this.conferenceView?.isRendered) this.conferenceView.render();
  }

  async openMediaSettings(isJoining = false, call: OutgoingCall = {}): Promise<void> {
    const SettingsMainView = await holdKeysFor(callScreens().loadSettingsView());
    this.settingsMainView?.remove();
    const onSubmit = isJoining ? () => eventBus.trigger(APP_EVENTS.START_OUTGOING_CALL, call) : undefined;
    this.settingsMainView = new SettingsMainView({ isSingleSetting: true, active: 'media', onSubmit });
    this.settingsMainView.render();
    document.getElementById('main-modal')?.append(this.settingsMainView.el);
  }

  showConfirmationView(title: string, message: string, infoMessage?: string): void {
    void tell({ title, message, infoMessage, cancelBtn: localizationManager.get('close') });
  }

  protected emit(name: string): void {
    this.socketIOManager.emit(name, { confId: this.conference?.id });
  }
}

const isAnswerTo =
  ({ id }: ConferenceModel) =>
  ({ name, payload }: ClientEvent) =>
    name === 'conference_answer' && (payload as { confId?: string }).confId === id;
