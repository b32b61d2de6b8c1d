import {
  Camera,
  type Conference,
  type ConferenceModel,
  type ConferenceStateModel,
  EffectFactory,
  Microphone,
  type VeskoMediaStream,
  VeskoSDK,
} from '../../call-engine';
import { injector } from '../../core/injector';
import { log } from '../../core/logging';
import { type ChosenDevice, DeviceKeeper } from './DeviceKeeper';

type Me = ReturnType<Conference['getMe']>;
type Kind = 'microphone' | 'camera';

interface OwnMediaCall {
  readonly model: ConferenceModel;
  readonly state: ConferenceStateModel;
  /** Aborts at the end of the call. */
  readonly signal: AbortSignal;
  /** The user sends something else than before. */
  onChange(kind: Kind): void;
}

/** What the user sends: microphone and camera of one call, each brought in line with its flag in the state. */
export class OwnMedia {
  private me?: Me;
  private microphone?: Microphone;
  private camera?: Camera;
  private stream?: VeskoMediaStream;
  private readonly effectFactory = new EffectFactory({
    get: async (name: string) => {
      // A start reads the uploaded pictures only when one of them is the chats' background.
      await injector.get('resources.model').fetch();
      return injector.get('settings.model').media.backgroundSource(name);
    },
  });

  private readonly keepers: Record<Kind, DeviceKeeper> = {
    microphone: this.keep('microphone', () => this.chooseMicrophone()),
    camera: this.keep('camera', () => this.chooseCamera()),
  };

  constructor(private readonly call: OwnMediaCall) {}

  /** Looks the chosen devices up. Answers which there are. */
  async prepare(): Promise<Record<Kind, boolean>> {
    const [microphone, camera] = await Promise.all([this.keepers.microphone.prepare(), this.keepers.camera.prepare()]);
    return { microphone, camera };
  }

  /** From now on the flags in the state hold. */
  publish(me: Me): void {
    this.me = me;
    this.connect();
    this.update();
  }

  /** An attendee's flags are never on, so getting the floor switches nothing on. */
  update(): void {
    if (this.call.model.isCurrentUserAttendees()) this.call.state.set({ microphone: false, camera: false });
    for (const keeper of Object.values(this.keepers)) void keeper.update();
  }

  /** Other devices, or other effects, may have been chosen. */
  handleSettingsChange(): void {
    for (const keeper of Object.values(this.keepers)) void keeper.updateChoice();
  }

  private async chooseMicrophone(): Promise<ChosenDevice | undefined> {
    const { audioInputId, RNNoiseSuppression } = injector.get('settings.model').media;
    const provider = injector.get('device.provider');
    const device = await provider.getAudioInput(audioInputId ?? undefined);
    if (!device) return undefined;

    const setUp = () => {
      const { deviceId, groupId, label } = device;
      if (this.microphone) this.microphone.setDevice({ deviceId, groupId, label });
      else this.microphone = new Microphone(provider, { deviceId, groupId, label });
      this.microphone.setListener({ onMicrophoneReleasedForcibly: () => void this.keepers.microphone.handleLoss() });
      log.debug(`RNNoise suppression has been ${RNNoiseSuppression ? 'enabled' : 'disabled'}`);
      this.microphone.setNoiseSuppression(RNNoiseSuppression);
      this.connect();
      return this.microphone;
    };
    return { key: JSON.stringify([device.deviceId, RNNoiseSuppression]), setUp };
  }

  private async chooseCamera(): Promise<ChosenDevice | undefined> {
    const { videoInputId, effect } = injector.get('settings.model').media;
    const provider = injector.get('device.provider');
    const device = await provider.getVideoInput(videoInputId ?? undefined);
    if (!device) return undefined;

    const setUp = () => {
      const { deviceId, groupId, label } = device;
      if (this.camera) this.camera.setDevice({ deviceId, groupId, label, effect });
      else this.camera = new Camera(provider, this.effectFactory, { deviceId, groupId, label, effect });
      this.camera.setListener({ onCameraReleasedForcibly: () => void this.keepers.camera.handleLoss() });
      this.connect();
      return this.camera;
    };
    // The whole effect: another picture is another effect of the same type.
    return { key: JSON.stringify([device.deviceId, effect]), setUp };
  }

  /** One that is found during the call joins the stream that is already published. */
  private connect(): void {
    const { me, stream, microphone = null, camera = null } = this;
    if (!me || !(microphone || camera)) return;
    stream?.setAudioSupplier(microphone);
    stream?.setVideoSupplier(camera);
    if (stream) return;
    this.stream = VeskoSDK.createMediaStream(microphone, camera);
    me.setMediaStream(this.stream);
  }

  private keep(kind: Kind, findChoice: () => Promise<ChosenDevice | undefined>): DeviceKeeper {
    return new DeviceKeeper({
      findChoice,
      isWanted: () => this.isWanted(kind),
      onChange: () => this.call.onChange(kind),
      onFailure: () => this.call.state.set({ [kind]: false }),
    });
  }

  private isWanted(kind: Kind): boolean {
    const { signal, state, model } = this.call;
    return this.me !== undefined && !signal.aborted && Boolean(state.get(kind)) && !model.isCurrentUserAttendees();
  }
}
