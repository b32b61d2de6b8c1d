import { MODAL_TYPE, ModalsStore } from '../../components/kit/modals';
import { type ConfirmModalOptions, ConfirmModalView } from '../../components/popup';
import type { ShownView } from '../../components/view';
import { loggable, timeStamp } from '../../connection/logging';
import type { SocketIOManager } from '../../connection/socket';
import { APP_EVENTS, eventBus } from '../../core/bus';
import { CONFERENCE_STATE } from '../../core/consts';
import { localizationManager } from '../../core/i18n';
import { log as pageLog } from '../../core/logging';
import { loginByLinkState } from '../../records/rooms';
import type { ConferenceModel } from '../conference/ConferenceModel';
import { callScreens } from './CallScreens';
import { CurrentCall } from './CurrentCall';
import type { OutgoingCall } from './outgoingCall';
import { showRecordingNotice } from './recordingNotice';

const REQUEST_LIMIT_MS = 20_000;

export type Room = { roomID?: string | null };

/** Tells users who look elsewhere that somebody calls, for as long as it rings. */
export interface CallNotifier {
  handleIncomingCallRequest(conference: ConferenceModel): void;
}

/**
 * The current call on the screen: first its request, then its window, and the notices beside them. It stays silent about
 * a call that has ended while something was awaited: `endedCalls` tells whether it has.
 */
export class ShownCall extends CurrentCall {
  settingsMainView?: ShownView;
  confirmationView?: ConfirmModalView;
  /** The windows open one after another. */
  conferenceChainPromise: Promise<void> = Promise.resolve();
  timeoutID?: ReturnType<typeof setTimeout>;
  declare protected socketIOManager: SocketIOManager;
  declare protected notificationManager?: CallNotifier;
  protected log = pageLog;

  showCallRequest(): void {
    const { conference } = this;
    if (!conference) return;
    const { CallRequestView } = callScreens();
    const request = new CallRequestView({ model: conference, onClose: () => this.leaveRinging() });
    this.callRequestView?.remove();
    this.callRequestView = request;
    this.connectingSign.hide();

    let timer: ReturnType<typeof setTimeout> | undefined;
    const limit = () => {
      clearTimeout(timer);
      timer = setTimeout(() => {
        this.log.debug(`Remove incoming conference ${conference.id} request by timeout${timeStamp()}`);
        request.close();
      }, REQUEST_LIMIT_MS);
    };
    if (conference.isIncoming() && !conference.isPrivate()) limit();
    // From then on the server has as long to confirm the answer.
    request.once('answer', () => {
      this.markAnswered();
      this.connectingSign.show();
      limit();
    });
    request.once('remove', () => clearTimeout(timer));

    const linkState = loginByLinkState.read();
    const isJoiningByLink = 'isJoinGroupByLinkCompleted' in linkState;
    if (!isJoiningByLink || linkState.isJoinGroupByLinkCompleted) {
      request.render();
      if (conference.isIncoming()) this.notificationManager?.handleIncomingCallRequest(conference);
    }
    if (isJoiningByLink) {
      loginByLinkState.merge({ isJoinGroupByLinkCompleted: true, chatModel: undefined, linkUrl: undefined });
    }
  }

  openConferenceView(): void {
    const { endedCalls } = this;
    this.conferenceChainPromise = this.conferenceChainPromise.then(() => this.openWindow(endedCalls));
  }

  private async openWindow(endedCalls: number): Promise<void> {
    const { conference, conferenceState } = this;
    this.log.debug(`openConferenceView, ${Boolean(this.conferenceView?.isRendered)}${timeStamp()}`);
    const hasEnded = () => this.endedCalls !== endedCalls;
    if (!conference || hasEnded() || this.conferenceView?.isRendered) return;
    const isCallAnswer = this.callRequestView !== null;
    this.removeCallRequest();
    this.connectingSign.show();
    try {
      if (!this.conferenceView) {
        const ConferenceView = await callScreens().loadConferenceView();
        this.conferenceView = new ConferenceView({ conferenceState });
      }
      if (!hasEnded()) await this.conferenceView.initConference({ model: conference, isCallAnswer });
      if (hasEnded()) {
        this.conferenceView.remove();
        return;
      }
      this.conferenceView.render();
      this.connectingSign.hide();
      conference.set({ active: true });
      eventBus.trigger(APP_EVENTS.CONFERENCE_START, conference);
      if (conference.get('recording')) this.showConferenceRecordingModal();
    } catch (error) {
      if (hasEnded()) {
        this.conferenceView?.remove();
      } else {
        this.log.error(`Conference rendering failed, error: ${loggable(error)}`);
        this.finishConference(conference.attributes);
      }
    }
  }

  showConferenceRecordingModal(): void {
    clearTimeout(this.timeoutID);
    this.timeoutID = showRecordingNotice(() => this.finishConference(this.conference?.attributes ?? {}));
  }

  finishConference({ roomID }: Room): void {
    this.end('conference_exit', roomID);
  }

  cancelConference({ roomID }: Room): void {
    this.end('conference_cancel', roomID);
  }

  private end(command: string, roomID: Room['roomID']): void {
    if (!this.conference || (this.conference.get('roomID') ?? null) !== (roomID ?? null)) return;
    this.emit(command);
    this.closeCall();
  }

  /** Sends nothing: whoever calls it has told the server, or has it from there. */
  closeCall(status: number = CONFERENCE_STATE.finishing): void {
    const { conference } = this;
    this.removeCallRequest();
    this.conferenceView?.remove();
    // First: whatever follows the record asks whether the user is in the call.
    this.resetState();
    conference?.set({ active: false, status });
    eventBus.trigger(APP_EVENTS.CONFERENCE_END);
    clearTimeout(this.timeoutID);
    ModalsStore.getState().closeModal(MODAL_TYPE.CONFIRMATION);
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
    const SettingsMainView = await callScreens().loadSettingsView();
    this.settingsMainView?.remove();
    const onSubmit = isJoining ? () => eventBus.trigger(APP_EVENTS.START_OUTGOING_CALL, call) : undefined;
    this.settingsMainView = new SettingsMainView({ isSingleSetting: true, active: 'media', onSubmit });
    this.settingsMainView.render();
    document.getElementById('main-modal')?.append(this.settingsMainView.el);
  }

  showConfirmationView(
    title: string,
    message: string,
    infoMessage?: string,
    buttons?: Pick<ConfirmModalOptions, 'submits' | 'cancelBtn'>,
  ): void {
    this.confirmationView?.remove();
    const cancelBtn = localizationManager.get('close');
    this.confirmationView = new ConfirmModalView({ title, message, infoMessage, cancelBtn, ...buttons }).open();
  }

  protected removeCallRequest(): void {
    this.callRequestView?.remove();
    this.callRequestView = null;
  }

  protected emit(name: string): void {
    this.socketIOManager.emit(name, { confId: this.conference?.id });
  }
}
