import {
  RemoteControlClientServiceEvent,
  RemoteControlCommand,
  RemoteControlEvent,
  RemoteControlState,
} from '../../../shared/channels';
import type { ConferenceStateAttributes } from '../../call-engine';
import { loginUserManager } from '../../connection/session';
import { APP_EVENTS, channel } from '../../core/bus';
import { OMBRA_MODULES } from '../../core/consts';
import { hostIpc, listenToHost } from '../../core/host';
import { superAppStore } from '../../documents';
import type { CallWindow } from '../window/CallWindow';

type RemoteControlRecord = NonNullable<ConferenceStateAttributes['remoteControl']>;

export const remoteControlInitialState: Readonly<RemoteControlRecord> = {
  status: RemoteControlState.NONE,
  isRunning: false,
  masterClientId: null,
  slaveClientId: null,
};

const { MASTER, SLAVE, REQUEST_SENT } = RemoteControlState;

/** What the page knows of a controlled screen. Consent and input belong to the host. */
export class RemoteControl {
  private readonly stops = [
    listenToHost(RemoteControlCommand.ACCEPTED, (isAccepted) => this.handleAnswer(isAccepted)),
    listenToHost(RemoteControlCommand.START, () => {
      this.setRemoteControlState({ status: SLAVE, slaveClientId: loginUserManager.getUserId() ?? null });
    }),
    listenToHost(RemoteControlCommand.STOP, () => this.handleStop()),
    listenToHost(RemoteControlCommand.ERROR, () => this.handleError()),
    listenToHost(RemoteControlClientServiceEvent.runningStateChanged, (isRunning) => {
      this.setRemoteControlState({ isRunning });
    }),
    superAppStore.subscribe(() => this.handleToggleVideoBorder()),
  ];
  /** What the host was told last. */
  private isCovered?: boolean;
  /** A dialog, a notice or a menu. A click beside it would begin to steer, and the next one there reach the peer. */
  private isBeneathOther = false;
  /** Banners and the strip of services come and go beside the window. */
  private readonly resizes = new ResizeObserver(() => this.tellPlace());

  constructor(private readonly callWindow: CallWindow) {
    this.resizes.observe(callWindow.el);
  }

  /** The call ends, and with it whatever the user asked for. */
  end(): void {
    for (const stop of this.stops) stop();
    this.resizes.disconnect();
    this.stopRemoteControl();
  }

  getRemoteControlState(): RemoteControlRecord {
    return this.callWindow.state.get('remoteControl') ?? remoteControlInitialState;
  }

  setRemoteControlState(changes: Partial<RemoteControlRecord>): void {
    this.callWindow.state.set({ remoteControl: { ...this.getRemoteControlState(), ...changes } });
  }

  stopRemoteControl(): void {
    if (!this.isWith(MASTER, REQUEST_SENT)) return;
    this.reset();
    hostIpc.send(RemoteControlEvent.Stop);
  }

  handleRemoteControlRequest({ userId }: { userId?: string } = {}): void {
    const { callWindow } = this;
    const { model, state } = callWindow;
    const member = userId ? model.members.findWhere({ userId }) : undefined;
    const participant = member?.get('participant');
    if (!userId || !member || !participant) return;
    const stream = participant.getSecondaryMediaStream();
    // Statistics are measured only after seconds, and without a size the host can place no click.
    const { width, height } = stream?.videoBuffer?.getTrack().getSettings() ?? {};
    const statistics = { ...stream?.getVideoStatistics(), ...(width && { width, height }) };
    // Only the picture that fills the page can be steered, and another may do so already.
    state.set({ isFullVideo: true });
    channel('app-channel').trigger(APP_EVENTS.CONFERENCE_ACTIVE_PARTICIPANT, {
      conferenceId: state.get('confId'),
      userId,
      veskoUserId: member.get('veskoUserId'),
    });
    if (state.get('modal')) callWindow.onFullScreen();
    const masterClientId = loginUserManager.getUserId() ?? null;
    this.setRemoteControlState({ status: REQUEST_SENT, masterClientId, slaveClientId: userId });
    this.tellPlace();
    hostIpc.send(RemoteControlEvent.Request, userId, statistics);
  }

  /** Nobody can control a screen that is not shared any more. */
  handleSharingEnd(): void {
    if (this.isWith(SLAVE)) this.reset();
    hostIpc.send(RemoteControlEvent.StopShared);
  }

  /** What is done in the picture is meant for the peer. */
  get isSteering(): boolean {
    return this.isRunning && this.isPeerInSight && Boolean(this.callWindow.state.get('isFullVideo'));
  }

  /** Also when another picture is shown, or something else in its place. */
  handleToggleVideoBorder(): void {
    this.callWindow.toggleVideoBorder(this.isSteering);
    if (!this.isSteering) this.pause();
    this.onToolsVisibilityStateChange();
  }

  handleCover(isCovered: boolean): void {
    this.isBeneathOther = isCovered;
    if (isCovered) this.pause();
    this.onToolsVisibilityStateChange();
  }

  /** What is clicked and typed beside the peer's screen, or in a dialog over it, is not meant for the peer. */
  private pause(): void {
    if (this.isRunning) hostIpc.send(RemoteControlEvent.Pause);
  }

  /**
   * A click into the controlled screen begins to steer it, but not one that is meant for the tools over it, or for another
   * picture in its place. The host knows from the request on: the first click may follow the peer's Yes at once.
   */
  onToolsVisibilityStateChange(): void {
    if (!this.isWith(MASTER, REQUEST_SENT)) return;
    const { isPeerInSight, isBeneathOther, callWindow } = this;
    const isCovered = !isPeerInSight || isBeneathOther || Boolean(callWindow.state.get('isToolsVisible'));
    if (isCovered !== this.isCovered) hostIpc.send('isToolsVisible', isCovered);
    this.isCovered = isCovered;
  }

  /** The first picture may come only after the request, and the peer may turn the screen. */
  handleFrames(video: EventTarget | null): void {
    if (!this.isWith(MASTER, REQUEST_SENT) || !(video instanceof HTMLVideoElement) || !video.videoWidth) return;
    const { slaveClientId: userId } = this.getRemoteControlState();
    const participant = this.callWindow.model.members.findWhere({ userId })?.get('participant');
    if (video.mediaStream !== participant?.getSecondaryMediaStream()) return;
    hostIpc.send('controlledScreenSize', { width: video.videoWidth, height: video.videoHeight });
  }

  private tellPlace(): void {
    if (!this.isWith(MASTER, REQUEST_SENT)) return;
    const { left, top } = this.callWindow.el.getBoundingClientRect();
    hostIpc.send('controlledScreenPlace', { left, top });
  }

  private get isRunning(): boolean {
    return this.isWith(MASTER) && Boolean(this.getRemoteControlState().isRunning);
  }

  private get isPeerInSight(): boolean {
    const { selectedMember, state } = this.callWindow;
    const isCovered = superAppStore.getState().activeService.name !== OMBRA_MODULES.CORDO || state.get('stageDocument');
    return !isCovered && selectedMember?.get('userId') === this.getRemoteControlState().slaveClientId;
  }

  private isWith(...states: string[]): boolean {
    return states.includes(this.getRemoteControlState().status);
  }

  private reset(): void {
    this.setRemoteControlState(remoteControlInitialState);
  }

  private handleAnswer(isAccepted: boolean): void {
    const answer = `remote-control-request-${isAccepted ? 'accepted' : 'denied'}`;
    this.callWindow.screens.showAlertModal(`${answer}-title`, `${answer}-message`);
    if (!isAccepted) {
      this.reset();
      return;
    }
    // The message lies over the picture, and a click on it is not meant for the peer.
    if (!this.callWindow.state.get('isToolsVisible')) this.callWindow.toggleConferenceTools();
    this.setRemoteControlState({ status: MASTER });
  }

  private handleStop(): void {
    const role = { [SLAVE]: 'slave', [MASTER]: 'master' }[this.getRemoteControlState().status];
    if (role) {
      this.callWindow.screens.showAlertModal(
        `remote-control-${role}-stopped-title`,
        `remote-control-${role}-stopped-message`,
      );
    }
    this.reset();
  }

  private handleError(): void {
    if (this.isWith(REQUEST_SENT)) {
      this.callWindow.screens.showAlertModal('remote-control-stopped', 'remote-control-unavailable');
    }
    this.reset();
  }
}
