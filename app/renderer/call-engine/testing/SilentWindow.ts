/*
 * Gives the call code a window whose effects land in the conference state or in `isRendered`, so
 * both can be read without a page or media. `initConference` fills the state for a model, and the
 * later calls change a few of its fields or close it. The state comes from the caller and is
 * shared with it, not copied.
 */
import type { ConferenceModel, ConferenceStateModel, ConferenceWindow } from '..';
import { ConferenceLayout } from '../library';
import { obeyWishes } from './obeyWishes';

/** The window of a call that joins no media session and shows nothing. It says where it would stand. */
export class SilentWindow implements ConferenceWindow {
  isRendered = false;
  readonly state: ConferenceStateModel;

  constructor({ conferenceState }: { conferenceState: ConferenceStateModel }) {
    // Sets `microphoneUse` and `cameraUse` at once and follows later changes, so the `microphone:
    // false` of `initConference` needs no further step here to become 'off'.
    this.state = obeyWishes(conferenceState);
  }

  async initConference({ model }: { model: ConferenceModel; isCallAnswer?: boolean }): Promise<void> {
    // One `set` takes the whole picture. The spread objects share no key, so their order doesn't
    // matter.
    this.state.set({
      ...{ confId: model.id as string, started: Date.now(), layout: ConferenceLayout.SELECTOR, chatModel: null },
      ...{ speaker: true, microphone: false, camera: false, isScreenShared: false, screenSharingParticipants: [] },
      ...{ modal: true, fullScreen: false, openNewGroup: false, open: false, isMosaicVideo: true, isFullVideo: false },
      ...{ isToolsVisible: true, isUserNameVisibility: true, raisedHands: 0, isHandRaised: false, isRecording: false },
      ...{ maxVideoBitrate: 1_920_000, tempMicrophoneEnabled: false, docSharingId: null, sharedDisplaySurface: null },
      remoteControl: { status: 'NONE', isRunning: false, masterClientId: null, slaveClientId: null },
    });
  }

  render(): this {
    this.isRendered = true;
    return this;
  }

  remove(): void {
    this.isRendered = false;
  }

  closeConference(): void {
    // Leaves `isRendered` as it is; `remove` is what resets it.
    this.state.close();
  }

  onSmallScreen(): void {
    this.state.set({ modal: false, fullScreen: false });
  }

  isModalModeAvailable(): boolean {
    return true;
  }

  toggleNewGroup(openNewGroup: boolean): void {
    this.state.set({ openNewGroup });
  }
}
