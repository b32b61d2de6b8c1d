import {
  Camera,
  type Conference,
  type ConferenceStateModel,
  type DeviceUse,
  EffectFactory,
  Microphone,
  type VeskoMediaStream,
  VeskoSDK,
} from '../../call-engine';
import { injector } from '../../core/injector';
import { log } from '../../core/logging';
import { EffectType } from '../../records/settings';
import { type ChosenDevice, DeviceKeeper } from './DeviceKeeper';
import { DeviceNotices, type OwnDevice } from './DeviceNotices';

type Me = ReturnType<Conference['getMe']>;

interface OwnMediaCall {
  readonly state: ConferenceStateModel;
  /** Aborts at the end of the call. */
  readonly signal: AbortSignal;
  /** The user sends something else than before. */
  onChange(kind: OwnDevice): void;
}

/**
 * What the user sends: microphone and camera of one call, each brought in line with its flag in the state. What they then
 * do is written there, too. A wish ends with its call.
 */
export class OwnMedia {
  private me?: Me;
  private microphone?: Microphone;
  private camera?: Camera;
  private stream?: VeskoMediaStream;
  private readonly notices = new DeviceNotices();
  /** The background that could not be had, and that the user does without. */
  private forgoneEffect?: string;
  private readonly effectFactory = new EffectFactory({
    get: async (name: string) => {
      // A start reads the uploaded pictures only when one of them is the chats' background.
      await injector.get('resources.model').fetch();
      return injector.get('settings.model').media.backgroundSource(name);
    },
  });

  private readonly keepers: Record<OwnDevice, DeviceKeeper> = {
    microphone: this.keep('microphone', () => this.chooseMicrophone()),
    camera: this.keep('camera', () => this.chooseCamera()),
  };

  constructor(private readonly call: OwnMediaCall) {}

  /** Looks the chosen devices up while the call is being joined. Answers whether there is a microphone. */
  prepare(): Promise<boolean> {
    this.followDevices();
    // Nobody waits for it yet. Whoever switches it on hears of a failure.
    this.keepers.camera.prepare().catch(() => {});
    return this.keepers.microphone.prepare();
  }

  /** From now on the flags in the state hold. */
  publish(me: Me): void {
    this.me = me;
    this.update();
  }

  update(): void {
    for (const keeper of Object.values(this.keepers)) keeper.update();
  }

  end(): void {
    this.call.state.set({ microphone: false, camera: false });
    this.update();
    this.notices.end();
    this.microphone?.close();
    this.camera?.close();
  }

  /** Other devices, or other effects, may have been chosen. */
  handleSettingsChange(): void {
    for (const keeper of Object.values(this.keepers)) keeper.updateChoice();
  }

  private followDevices(): void {
    const provider = injector.get('device.provider');
    const takeBack = () =>
      void this.takeChosenBack().catch((error) => log.error('The devices cannot be listed', error));
    provider.addListenerOnDeviceChange(takeBack);
    this.call.signal.addEventListener('abort', () => provider.removeListenerOnDeviceChange(takeBack));
  }

  /** A chosen device that is back takes its place again. Any other that is plugged in only helps whoever has none. */
  private async takeChosenBack(): Promise<void> {
    const provider = injector.get('device.provider');
    const { audioInputId, videoInputId } = injector.get('settings.model').media;
    const [microphone, camera] = await Promise.all([
      provider.getAudioInput(audioInputId),
      provider.getVideoInput(videoInputId),
    ]);
    const hasNone = microphone && this.keepers.microphone.use === 'opening';
    if (hasNone || microphone?.deviceId === audioInputId) this.keepers.microphone.updateChoice();
    if (camera?.deviceId === videoInputId) this.keepers.camera.updateChoice();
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
      this.microphone.setListener({ onMicrophoneReleasedForcibly: () => this.keepers.microphone.handleLoss() });
      log.debug(`RNNoise suppression has been ${RNNoiseSuppression ? 'enabled' : 'disabled'}`);
      this.microphone.setNoiseSuppression(RNNoiseSuppression);
      this.connect();
      return this.microphone;
    };
    return { key: JSON.stringify([device.deviceId, RNNoiseSuppression]), setUp };
  }

  private async chooseCamera(): Promise<ChosenDevice | undefined> {
    const { videoInputId, effect: chosenEffect } = injector.get('settings.model').media;
    const effect = JSON.stringify(chosenEffect) === this.forgoneEffect ? { type: EffectType.Noop } : chosenEffect;
    const provider = injector.get('device.provider');
    const device = await provider.getVideoInput(videoInputId ?? undefined);
    if (!device) return undefined;

    const setUp = () => {
      const { deviceId, groupId, label } = device;
      if (this.camera) this.camera.setDevice({ deviceId, groupId, label, effect });
      else this.camera = new Camera(provider, this.effectFactory, { deviceId, groupId, label, effect });
      this.camera.setListener({ onCameraReleasedForcibly: () => this.keepers.camera.handleLoss() });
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

  private keep(kind: OwnDevice, findChoice: () => Promise<ChosenDevice | undefined>): DeviceKeeper {
    return new DeviceKeeper({
      findChoice,
      isWanted: () => this.isWanted(kind),
      onChange: (use) => this.handleChange(kind, use),
      onFailure: (error, isLost) => this.handleFailure(kind, error, isLost),
    });
  }

  private handleChange(kind: OwnDevice, use: DeviceUse): void {
    this.notices.remove(kind);
    const before = this.call.state.getDeviceUse(kind);
    this.call.state.set({ [`${kind}Use`]: use });
    if (before === 'on' || use === 'on') this.call.onChange(kind);
  }

  private handleFailure(kind: OwnDevice, error: unknown, isLost: boolean): void {
    // Whoever plugs their only headset in again talks on, unless they have been muted since. Nobody is seen unasked.
    const isAwaited = isLost && kind === 'microphone';
    if (!isAwaited) this.call.state.set({ [kind]: false });
    this.notices.show(kind, error, { isAwaited, forgoEffect: () => this.forgoEffect() });
  }

  private forgoEffect(): void {
    this.forgoneEffect = JSON.stringify(injector.get('settings.model').media.effect);
    this.call.state.set({ camera: true });
  }

  private isWanted(kind: OwnDevice): boolean {
    const { signal, state } = this.call;
    return this.me !== undefined && !signal.aborted && Boolean(state.get(kind));
  }
}
