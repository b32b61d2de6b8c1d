import { IpcCaptureEvent } from '../../../shared/channels/names';
import { RemoteControlEvent } from '../../../shared/channels/remoteControlNames';
import { type CaptureCommand, CaptureCommandName } from '../../../shared/records';
import { type DeviceUse, type Participant, Screen, VeskoSDK } from '../../call-engine';
import { addToast, TOAST_TYPES } from '../../components/kit/toasts';
import { APP_EVENTS, channel } from '../../core/bus';
import { getHostBridge, hostIpc, listenToHost } from '../../core/host';
import { log } from '../../core/logging';
import { DeviceKeeper, type KeptDevice } from '../devices/DeviceKeeper';
import { deviceTexts } from '../devices/deviceTexts';
import type { RemoteControl } from '../remote-control/RemoteControl';
import type { CallWindow } from '../window/CallWindow';

const isSharing = (participant: Participant) =>
  participant.isStreamingSecondaryAudio() || participant.isStreamingSecondaryVideo();

/** The user's own shared screen, and the list of the others who share theirs. */
export class ScreenSharing {
  /** What the user picked to be shared, until the sharing ends. */
  private picked?: CaptureCommand;
  private picks = 0;
  private withdrawQuestion?: () => void;
  private readonly screen = new Screen();
  private readonly keeper = new DeviceKeeper({
    isWanted: () => this.picked !== undefined && !this.signal.aborted,
    findChoice: async () => ({ key: String(this.picks), setUp: () => this.setUpScreen() }),
    onChange: (use) => this.handleChange(use),
    onFailure: () => {
      this.forgetPick();
      addToast({ children: deviceTexts().t('screen-failed'), type: TOAST_TYPES.WARNING });
    },
  });

  constructor(
    private readonly callWindow: CallWindow,
    private readonly remoteControl: RemoteControl,
    /** Aborts at the end of the call. */
    private readonly signal: AbortSignal,
  ) {
    this.screen.setListener({
      onScreenReleasedForcibly: () => {
        this.forgetPick();
        this.keeper.handleLoss();
      },
    });
  }

  /** A start waits for the user's pick, or for the capture. */
  get screenShareInProcess(): boolean {
    return this.withdrawQuestion !== undefined || (this.picked !== undefined && !this.isInUse);
  }

  /** Without a wish it switches. While the host asks which screen is meant, that changes nothing. */
  toggleScreenShare(isWanted?: boolean): void {
    const isOn = this.isInUse || this.screenShareInProcess;
    if (isWanted === isOn || (isWanted === undefined && this.withdrawQuestion)) return;
    if (isOn) this.stop();
    else if (!this.signal.aborted) this.askForScreen();
  }

  /** Ends a start that waits, too: the host closes its question, and what is picked all the same is not captured. */
  stop(): void {
    this.forgetPick();
    this.keeper.update();
  }

  /** However the sharing ended, nobody may go on controlling the screen. */
  removeSecondaryStream(): void {
    if (!this.callWindow.state.get('isScreenShared') && !this.screenShareInProcess) return;
    this.callWindow.state.set({ isScreenShared: false });
    this.remoteControl.handleSharingEnd();
  }

  /** Somebody's second stream has come or gone. */
  followParticipant(participant: Participant): void {
    if (isSharing(participant)) this.addSecondaryScreenSharingParticipant(participant);
    else this.removeSecondaryScreenSharingParticipant(participant);
  }

  addSecondaryScreenSharingParticipant(participant: Participant): void {
    if (this.noteParticipant(participant)) this.bringForward(participant);
  }

  /** Answers whether the participant is new among those who share. */
  noteParticipant(participant: Participant): boolean {
    const { state } = this.callWindow;
    const sharing = state.get('screenSharingParticipants') ?? [];
    if (!isSharing(participant) || sharing.includes(participant)) return false;
    state.set({ screenSharingParticipants: [...sharing, participant] });
    return true;
  }

  removeSecondaryScreenSharingParticipant(participant: Participant): void {
    const { state } = this.callWindow;
    const sharing = state.get('screenSharingParticipants') ?? [];
    const others = sharing.filter((other) => other !== participant);
    if (others.length === sharing.length) return;
    state.set({ screenSharingParticipants: others });
    this.callWindow.giveWay(participant);
  }

  private get isInUse(): boolean {
    return this.keeper.use === 'on';
  }

  private forgetPick(): void {
    this.withdrawQuestion?.();
    this.picked = undefined;
  }

  private askForScreen(): void {
    const tellHost = (command: CaptureCommandName) => hostIpc.send(IpcCaptureEvent.toMain, { command });
    const stopWaiting = () => {
      stopListening();
      this.withdrawQuestion = undefined;
    };
    const stopListening = listenToHost(IpcCaptureEvent.capture, (answer) => {
      stopWaiting();
      if (answer.command === CaptureCommandName.StartShare) this.startScreenShare(answer);
    });
    this.withdrawQuestion = () => {
      stopWaiting();
      tellHost(CaptureCommandName.WithdrawShare);
    };
    tellHost(CaptureCommandName.RenderStartShare);
  }

  private startScreenShare(picked: CaptureCommand): void {
    this.picked = picked;
    this.picks++;
    void this.offerToControl(picked);
    this.keeper.updateChoice();
  }

  private setUpScreen(): KeptDevice {
    const me = this.callWindow.conference?.getMe();
    me?.setSecondaryMediaStream(VeskoSDK.createMediaStream(this.screen, this.screen));
    this.screen.setAudioCapturing(this.picked?.isSoundEnabled === true);
    return this.screen;
  }

  private handleChange(use: DeviceUse): void {
    this.callWindow.state.set({ isScreenOpening: use === 'opening' });
    if (use === 'on') this.handleStart();
    else if (use === 'off' || this.callWindow.state.get('isScreenShared')) this.handleEnd();
  }

  private handleStart(): void {
    if (this.signal.aborted) return;
    this.callWindow.state.set({ isScreenShared: true });
    this.reportMe();
    const me = this.callWindow.conference?.getMe();
    if (me) this.bringForward(me);
  }

  /** However it ended. A call that is over has taken leave of everybody already. */
  private handleEnd(): void {
    if (this.signal.aborted) return;
    this.callWindow.state.set({ isScreenShared: false });
    this.remoteControl.handleSharingEnd();
    const me = this.callWindow.conference?.getMe();
    me?.setSecondaryMediaStream(null);
    this.reportMe();
    if (me) this.callWindow.giveWay(me);
  }

  private reportMe(): void {
    const me = this.callWindow.conference?.getMe();
    if (!me) return;
    const { model } = this.callWindow;
    model.onParticipantSecondaryMediaChanged(me);
    model.conferenceParticipants.onParticipantMediaChanged(me);
    this.callWindow.handleMediaChanged(me);
  }

  private bringForward(participant: Participant): void {
    channel('app-channel').trigger(APP_EVENTS.CONFERENCE_ACTIVE_PARTICIPANT, {
      conferenceId: this.callWindow.state.get('confId'),
      veskoUserId: participant.getId(),
      isSpotlight: true,
    });
    this.callWindow.toggleMosaicVideo(false);
  }

  /** Only the primary display can be controlled from afar, because input is placed on that one. */
  private async offerToControl(picked: CaptureCommand): Promise<void> {
    const bridge = getHostBridge();
    try {
      const sources = (await bridge?.captureSources.getSources({ types: ['screen'] })) ?? [];
      const source = sources.find(({ id }) => id === picked.captureId);
      const primaryId = String(bridge?.screen.getPrimaryDisplay()?.id);
      const isUnnamedPrimary = source?.display_id === '' && source.id.toLowerCase() === 'screen:0:0';
      const displayId = isUnnamedPrimary ? primaryId : source?.display_id;
      // The sharing may have ended or failed while the host was asked.
      if (displayId === primaryId && this.picked === picked) hostIpc.send(RemoteControlEvent.StartShared, displayId);
    } catch (error) {
      log.error('The shared display cannot be looked up', error);
    }
  }
}
