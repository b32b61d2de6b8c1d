import Backbone from 'backbone';
import { APP_EVENTS, eventBus } from '../../core/bus';
import { injector } from '../../core/injector';
import type { ChatModel } from '../../records/chats';
import type { Participant } from '../library';

export type DeviceUse = 'off' | 'opening' | 'on';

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
  /** Own sound and picture are to be sent, others are to be heard: the user's wishes, not what the devices do. */
  microphone?: boolean;
  camera?: boolean;
  speaker?: boolean;
  /** What the devices do. Only their owner writes that, after their tracks; `getDeviceUse` reads it. */
  microphoneUse?: DeviceUse;
  cameraUse?: DeviceUse;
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
  /** The user has picked a screen, and its capture begins. */
  isScreenOpening?: boolean;
  sharedDisplaySurface?: string | null;
  /** Of the user's own. */
  docSharingId?: string | null;
  /** Of the document that is to be seen in the place of the large picture. */
  stageDocument?: string | null;
  /** In the order in which they began. Replaced, never changed in place. */
  screenSharingParticipants?: Participant[];
  isRecording?: boolean;
  /** Nothing comes through, and the call says that it is connecting again. */
  isConnecting?: boolean;
  /** The microphone is on only while the key is held. */
  tempMicrophoneEnabled?: boolean;
  chatModel?: ChatModel | null;
  raisedHands?: number;
  isHandRaised?: boolean;
  remoteControl?: RemoteControlState;
}

export type CallDevice = 'microphone' | 'camera' | 'speaker';

/** The running call's window and local media, shared by the call manager and the window, which sets the start values. */
export class ConferenceStateModel extends Backbone.Model<ConferenceStateAttributes> {
  close(): void {
    const { confId } = this.attributes;
    injector.get('socket.io.manager').emit('conference_exit', { confId });
    eventBus.trigger(APP_EVENTS.CONFERENCE_EXIT, { confId });
  }

  /** Whatever shows the user's own devices shows this, and never the wish. */
  getDeviceUse(device: CallDevice): DeviceUse {
    if (device === 'speaker') return this.get('speaker') ? 'on' : 'off';
    return this.get(`${device}Use`) ?? 'off';
  }

  /** At once: whether there is such a device turns out when it is opened. */
  toggleMicrophone(value = !this.get('microphone')): void {
    this.set({ microphone: value });
  }

  turnOffMicrophone(): void {
    this.toggleMicrophone(false);
  }

  toggleSpeaker(value = !this.get('speaker')): void {
    this.set({ speaker: value });
  }

  toggleCamera(value = !this.get('camera')): void {
    this.set({ camera: value });
  }

  turnOffCamera(): void {
    this.toggleCamera(false);
  }
}
