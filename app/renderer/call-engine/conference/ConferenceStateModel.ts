import Backbone from 'backbone';
import { APP_EVENTS, eventBus } from '../../core/bus';
import { injector } from '../../core/injector';
import type { ChatModel } from '../../records/chats';
import type { Participant } from '../library';

export interface RemoteControlState {
  status: string;
  isRunning: boolean;
  masterClientId: string | null;
  slaveClientId: string | null;
}

export interface ConferenceStateAttributes {
  /** The conference that the window shows. */
  confId?: string;
  started?: number;
  /** Own sound and picture are sent, others are heard: as wished, whether or not there is a device. */
  microphone?: boolean;
  camera?: boolean;
  speaker?: boolean;
  layout?: string;
  quality?: unknown;
  secondaryStream?: unknown;
  /** The window is docked beside the chat ... */
  modal?: boolean;
  /** ... or fills the page. */
  fullScreen?: boolean;
  /** The flow of a new group is open over the call. */
  openNewGroup?: boolean;
  /** The members panel is open. */
  open?: boolean;
  isMosaicVideo?: boolean;
  isFullVideo?: boolean;
  isToolsVisible?: boolean;
  isUserNameVisibility?: boolean;
  maxVideoBitrate?: number;
  isScreenShared?: boolean;
  sharedDisplaySurface?: string | null;
  docSharingId?: string | null;
  /** In the order in which they began. Replaced, never changed in place. */
  screenSharingParticipants?: Participant[];
  isRecording?: boolean;
  /** The microphone is on only while the key is held. */
  tempMicrophoneEnabled?: boolean;
  chatModel?: ChatModel | null;
  raisedHands?: number;
  isHandRaised?: boolean;
  remoteControl?: RemoteControlState;
}

type Switch = 'microphone' | 'camera' | 'speaker';

/** The running call's window and local media, shared by the call manager and the window, which sets the start values. */
export class ConferenceStateModel extends Backbone.Model<ConferenceStateAttributes> {
  close(): void {
    const { confId } = this.attributes;
    injector.get('socket.io.manager').emit('conference_exit', { confId });
    eventBus.trigger(APP_EVENTS.CONFERENCE_EXIT, { confId });
  }

  toggleMicrophone(value?: boolean): Promise<void> {
    return this.flip('microphone', 'hasAudioInput', value);
  }

  turnOffMicrophone(): Promise<void> {
    return this.toggleMicrophone(false);
  }

  toggleSpeaker(value?: boolean): Promise<void> {
    return this.flip('speaker', 'hasAudioOutput', value);
  }

  toggleCamera(value?: boolean): Promise<void> {
    return this.flip('camera', 'hasVideoInput', value);
  }

  turnOffCamera(): Promise<void> {
    return this.toggleCamera(false);
  }

  /** Waits for the device list, not for what it says: the window copes with a missing device. */
  private async flip(
    name: Switch,
    query: 'hasAudioInput' | 'hasAudioOutput' | 'hasVideoInput',
    value?: boolean,
  ): Promise<void> {
    await injector
      .get('device.provider')
      [query]()
      .catch(() => {});
    this.set(name, value ?? !this.get(name));
  }
}
