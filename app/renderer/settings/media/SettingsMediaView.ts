/*
 * Runs the media page from the first question for permission to the saved choice. Rendering starts
 * the flow: once permissions and resources are there, effects and devices fill the selects, and a
 * select's "selected" event leads to switchDevice, which turns a preview or the test sound to that
 * device. Choices gather in mediaFormSettings and pictures in backgroundStore until save passes
 * both to the settings model. News of devices, permissions, role and window sight enters the same
 * flow later. As much of this is asynchronous, isRemoved guards what goes on after a wait.
 */
import Backbone from 'backbone';
import { callManager, type DeviceRecord } from '../../call-engine';
import { type SelectComponent, SelectInputModel } from '../../components/controls/select';
import { BaseView, View } from '../../components/view';
import { attention } from '../../core/attention';
import { APP_EVENTS, channel, eventBus } from '../../core/bus';
import { isWasmSupported } from '../../core/helpers';
import { injector } from '../../core/injector';
import { log } from '../../core/logging';
import { type EffectRecord, EffectType, type MediaAttributes, type Pictures } from '../../records/settings';
import { saveWithPictures } from '../saveSettings';
import { settingsTexts } from '../settingsTexts';
import { CameraPreview } from './CameraPreview';
import { createDeviceSelect, DEVICE_KINDS, type DeviceKind, findDevices, settingOf } from './deviceSelects';
import { getMediaErrorMessage, getPermissionErrorMessage, MediaErrors, type MediaPermissions } from './MediaErrors';
import { MicrophoneMeterModel } from './MicrophoneMeterModel';
import { MicrophoneMeterView } from './MicrophoneMeterView';
import { MicrophonePreview } from './MicrophonePreview';
import { NoiseSuppressionView } from './NoiseSuppressionView';
import template from './SettingsMediaView.hbs';
import { StreamEffectSelectView } from './StreamEffectSelectView';
import { type TestSoundAttributes, TestSoundButtonView } from './TestSoundButtonView';
import { VideoPreviewModel, VideoPreviewView } from './VideoPreviewView';
import './SettingsMediaView.css';

/**
 * The two kinds that need a permission; speakers do not.
 */
type Capture = keyof MediaPermissions;

/**
 * Tries camera, microphone and speakers, and stores the choice of them on `save`. Whatever a select shows is in use,
 * whether the user or the settings chose it. After `remove` no device is on, also none that was just starting.
 * Raises "choice" with whether there is any device.
 */
@View({ className: 'settings-section settings-media' })
export class SettingsMediaView extends BaseView<undefined> {
  /** What was chosen here. Save writes these keys and no others. */
  declare private mediaFormSettings: MediaAttributes;
  /** The uploaded pictures, once they have been read: a save over unread ones would erase them. */
  declare private backgroundStore?: Pictures;
  /**
   * Both are false until the system has answered, so no preview starts before that.
   */
  declare private permissions: MediaPermissions;
  declare private errors: MediaErrors;
  declare private selects: Record<DeviceKind, SelectComponent<DeviceRecord>>;
  declare private effects: SelectInputModel<EffectRecord>;
  declare private preview: VideoPreviewModel;
  declare private camera: CameraPreview;
  declare private meter: MicrophoneMeterModel;
  declare private microphone: MicrophonePreview;
  declare private testSound: Backbone.Model<TestSoundAttributes>;
  declare private isAttendee: boolean;
  /**
   * A running promise cannot be called back, so its later steps look here before they touch the
   * page.
   */
  declare private isRemoved?: boolean;
  /** No device is on in a window that nobody sees. */
  declare private isInSight: boolean;
  declare private stopFollowingDevices: () => void;

  initialize(): void {
    this.mediaFormSettings = {};
    this.permissions = { camera: false, microphone: false };
    this.errors = new MediaErrors();
    this.isAttendee = isListeningOnly();
    this.isInSight = attention.isWindowInSight;
    this.createCameraPart();
    this.createSoundPart();
    // The selects come after the previews and the test sound, because switchDevice needs those as
    // soon as a select raises "selected".
    this.selects = {
      camera: this.addSelect('camera'),
      microphone: this.addSelect('microphone'),
      speaker: this.addSelect('speaker'),
    };
    this.followChanges();
  }

  render(): this {
    const isSafari = injector.get('device.type.provider').isCurrentBrowserFamilySafari();
    const noDevices = settingsTexts().t('noDevices');
    this.$el.html(template({ hasEffects: isWasmSupported() && !isSafari, noDevices }));
    for (const name of (this.subviews as Map<string, unknown>).keys()) this.renderSubview(name);
    // Not awaited, so the page is there while the system may still be asking the user.
    void this.start();
    return this;
  }

  get reading(): Promise<void> | undefined {
    return this.getSubview<StreamEffectSelectView>('stream-effect-select')?.reading;
  }

  save(): void {
    const { media } = injector.get('settings.model');
    // Read before the next line overwrites it, so that takeEffectBack has something to return to.
    const { effect } = media;
    // Silent, because the effect may still be taken back once the pictures have been stored.
    media.set(this.mediaFormSettings, { silent: true });
    const storing = this.backgroundStore && media.saveBackgrounds(this.backgroundStore);
    saveWithPictures(storing, () => takeEffectBack(effect));
  }

  remove(options?: unknown): this {
    // Comes first, so that whatever the steps below set off is no longer reported.
    this.isRemoved = true;
    this.stopFollowingDevices();
    this.camera.show();
    void this.microphone.listen();
    // Without a device, listen disconnects the meter before it returns, so the audio context is
    // closed after its last use.
    this.meter.close();
    return super.remove(options);
  }

  /** Never fails: what cannot be asked counts as not permitted. */
  async checkPermission(): Promise<MediaPermissions> {
    let trialError = '';
    try {
      const statuses = await injector.get('device.provider').requestPermissions();
      const isGranted = (name: Capture) => statuses[name].state === 'granted';
      // The trial opens both devices for a moment, and is left out when both are granted or the
      // page has gone.
      if (!this.isRemoved && !(isGranted('camera') && isGranted('microphone'))) trialError = await tryDevices();
      // The states are read anew here, because the user may have answered during the trial.
      this.permissions = { camera: isGranted('camera'), microphone: isGranted('microphone') };
    } catch (error) {
      log.error('The permissions of camera and microphone are not known', error);
      this.permissions = { camera: false, microphone: false };
    }
    // After a trial that failed with 'NotReadableError' the text says that the device cannot be
    // accessed. Without a failure it names the missing permissions, or is empty if both are
    // granted.
    const text = trialError
      ? getMediaErrorMessage(trialError, this.permissions)
      : getPermissionErrorMessage(this.permissions);
    this.report('permissions', text);
    return this.permissions;
  }

  private async start(): Promise<void> {
    await Promise.all([injector.get('resources.model').fetch(), this.checkPermission()]);
    if (this.isRemoved) return;
    const { media } = injector.get('settings.model');
    // Needs the fetched resources, and comes before the effects, whose uploaded pictures are
    // looked up in it.
    this.backgroundStore = media.listBackgrounds();
    this.effects.items = media.effects();
    this.effects.value = media.effect;
    await this.updateDevices();
  }

  /**
   * Each select goes back to what is saved. The effect stays as it was chosen: the system tells of changed devices also when
   * it has only looked at them.
   */
  private async updateDevices(): Promise<void> {
    const saved = injector.get('settings.model').media.toJSON();
    const found = await Promise.all(DEVICE_KINDS.map((kind) => findDevices(kind, saved)));
    if (this.isRemoved) return;
    // Promise.all keeps the order of DEVICE_KINDS, so the index leads from a kind to its result.
    for (const [index, kind] of DEVICE_KINDS.entries()) {
      this.selects[kind].model.set(found[index] ?? {});
      // What stands in for a saved device that is gone for a moment is shown and tried, and does not take its place.
      const setting = settingOf(kind);
      // If 'a' is saved but only 'b' is found, the select shows 'b' and the form keeps 'a'. With
      // nothing saved the form takes 'b', and with no device either it takes null.
      this.mediaFormSettings[setting] = saved[setting] ?? found[index]?.value?.deviceId ?? null;
    }
    this.showBlocks();
  }

  private showBlocks(): void {
    const shown = DEVICE_KINDS.filter((kind) => this.canUse(kind) && this.selects[kind].model.items.length > 0);
    for (const kind of DEVICE_KINDS) this.$(`[data-block="${kind}"]`).prop('hidden', !shown.includes(kind));
    const { camera, microphone } = this.permissions;
    // The note needs both permissions: while one is missing, an empty list does not prove that
    // there are no devices.
    this.$('.js-no-devices').prop('hidden', shown.length > 0 || !camera || !microphone);
    this.trigger('choice', shown.length > 0);
  }

  private canUse(kind: DeviceKind): boolean {
    return kind === 'speaker' || (this.permissions[kind] && !this.isAttendee);
  }

  /**
   * Governs the captures but not the blocks: in a window out of sight the selects stay, and camera
   * and microphone go off.
   */
  private canPreview(kind: Capture): boolean {
    return this.canUse(kind) && this.isInSight;
  }

  /**
   * Brings one device into line with the present permission, role, sight and choice. Callers need
   * not say what has changed, and may call it again at any time.
   */
  private switchDevice(kind: DeviceKind): void {
    const deviceId = this.selects[kind].model.value?.deviceId;
    if (kind === 'speaker') {
      this.testSound.set({ sinkId: deviceId });
    } else if (kind === 'microphone') {
      // Without an id the meter is disconnected and its stream stopped.
      void this.microphone.listen(this.canPreview(kind) ? deviceId : undefined);
    } else {
      const { effect } = this.mediaFormSettings;
      // The effect is missing until the tiles have raised "selected", and the camera waits for it.
      // The result is the effect itself or a falsy value, hence the Boolean below.
      const isReady = this.canPreview(kind) && typeof deviceId === 'string' && effect;
      // Set before the camera is asked, because the outcome, which may come much later, clears it.
      this.preview.set({ isStarting: Boolean(isReady) });
      this.camera.show(isReady ? { deviceId, effect } : undefined);
    }
  }

  private addSelect(kind: DeviceKind): SelectComponent<DeviceRecord> {
    const select = createDeviceSelect(kind);
    this.registerSubview(`select-${kind}`, select);
    this.listenTo(select, 'selected', () => this.switchDevice(kind));
    // Trying and recording are separate: "selected" switches the preview, while this notes the id
    // for save.
    select.model.onSelect = ({ deviceId }) => {
      this.mediaFormSettings[settingOf(kind)] = deviceId;
    };
    return select;
  }

  private createCameraPart(): void {
    this.preview = new VideoPreviewModel();
    this.registerSubview('video-preview', new VideoPreviewView({ model: this.preview }));
    this.camera = new CameraPreview({
      // Looked up at each call, because the store is undefined at first and replaced with each
      // upload.
      findPicture: (id) => this.backgroundStore?.[id],
      onStream: (stream) => this.preview.set({ stream }),
      onOutcome: (error) => {
        // Success and failure both end the waiting; the report then clears or sets the camera's
        // text.
        this.preview.set({ isStarting: false });
        this.reportOutcome('camera', error);
      },
    });

    this.effects = new SelectInputModel<EffectRecord>({
      displayFn: ({ type }) => type,
      // Effects are plain records that may be equal without being the same object, so their
      // contents are compared. The keys must stand in the same order.
      compareWith: (one, other) => JSON.stringify(one) === JSON.stringify(other),
      // An uploaded effect carries the id of its picture. For the id 'p1' this gives a copy with
      // backgroundStore['p1'] as background, and the record itself keeps the id.
      valueFn: (effect) =>
        effect.uploaded ? { ...effect, background: this.backgroundStore?.[effect.background ?? ''] } : effect,
    });
    const tiles = new StreamEffectSelectView({ model: this.effects });
    this.registerSubview('stream-effect-select', tiles);
    this.listenTo(tiles, {
      selected: (effect: EffectRecord) => {
        // Must precede switchDevice, which reads the effect from here.
        this.mediaFormSettings.effect = effect;
        this.switchDevice('camera');
      },
      'upload:background': ({ id, base64 }: { id: string; base64: string }) => {
        this.backgroundStore = { ...this.backgroundStore, [id]: base64 };
      },
      'remove:background': (id: string) => delete this.backgroundStore?.[id],
    });
  }

  private createSoundPart(): void {
    // One model for two users: the preview feeds it, and the meter view shows its level.
    this.meter = new MicrophoneMeterModel();
    this.microphone = new MicrophonePreview(this.meter, (error) => this.reportOutcome('microphone', error));
    this.testSound = new Backbone.Model<TestSoundAttributes>({ playing: false });
    const suppression = new NoiseSuppressionView();
    this.registerSubview('microphone-meter', new MicrophoneMeterView({ model: this.meter }));
    this.registerSubview('noise-suppression', suppression);
    this.registerSubview('test-sound-button', new TestSoundButtonView({ model: this.testSound }));
    this.listenTo(suppression, 'toggle:RNNoiseSuppression', (isOn: boolean) => {
      this.mediaFormSettings.RNNoiseSuppression = isOn;
    });
  }

  private followChanges(): void {
    const provider = injector.get('device.provider');
    // Kept as one function, because removing a listener takes the same reference that was added.
    const update = () => void this.updateDevices();
    provider.addListenerOnDeviceChange(update);
    // The other sources are followed with listenTo, which Backbone ends on removal; the provider
    // has to be left by hand.
    this.stopFollowingDevices = () => provider.removeListenerOnDeviceChange(update);

    this.listenTo(channel('app-channel'), {
      [APP_EVENTS.APP_MEDIA_PERMISSION_CAMERA_CHANGED]: (state) => this.takePermission('camera', state),
      [APP_EVENTS.APP_MEDIA_PERMISSION_MICROPHONE_CHANGED]: (state) => this.takePermission('microphone', state),
    });
    this.listenTo(channel('socket-channel'), APP_EVENTS.UPDATE_CHAT, this.takeRole);
    this.listenTo(eventBus, APP_EVENTS.CONFERENCE_END, this.takeRole);
    this.listenTo(attention.events, 'change', this.followSight);
  }

  private async takePermission(kind: Capture, state: PermissionState): Promise<void> {
    // A state of 'prompt' counts as not permitted, just like 'denied'.
    const isPermitted = state === 'granted';
    if (this.permissions[kind] === isPermitted) return;
    this.permissions = { ...this.permissions, [kind]: isPermitted };
    this.report('permissions', getPermissionErrorMessage(this.permissions));
    // Before that, devices have neither ids nor names.
    await this.updateDevices();
    // The permission itself has changed, so the preview is switched even if the select still shows
    // the same device.
    if (!this.isRemoved) this.switchDevice(kind);
  }

  private followSight(): void {
    // The event may come without a turn in sight, and then a running preview is not started anew.
    if (this.isInSight === attention.isWindowInSight) return;
    this.isInSight = attention.isWindowInSight;
    this.switchCaptures();
  }

  /** Who may only listen in the running call chooses no more than the speakers. */
  private takeRole(): void {
    const isAttendee = isListeningOnly();
    if (this.isAttendee === isAttendee) return;
    this.isAttendee = isAttendee;
    // The blocks follow the role, and the captures after them.
    this.showBlocks();
    this.switchCaptures();
  }

  private switchCaptures(): void {
    // Speakers are left out, since neither role nor sight affects them.
    for (const kind of ['camera', 'microphone'] as const) this.switchDevice(kind);
  }

  private reportOutcome(kind: Capture, error?: unknown): void {
    // Success is undefined and nothing else, so even an empty value that was thrown counts as an
    // error.
    this.report(kind, error === undefined ? '' : getMediaErrorMessage(nameOf(error), this.permissions));
  }

  private report(...report: Parameters<MediaErrors['report']>): void {
    // An outcome that arrives after the page has gone must not bring up a message.
    if (!this.isRemoved) this.errors.report(...report);
  }
}

/**
 * Outside a running call this is false, and all devices can be chosen.
 */
function isListeningOnly(): boolean {
  return callManager.isCalling && Boolean(callManager.conference?.isCurrentUserAttendees());
}

/**
 * Browser errors are told apart by name, such as 'NotAllowedError'; anything else that was thrown
 * becomes text.
 */
const nameOf = (error: unknown) => (error instanceof Error ? error.name : String(error));

/** Makes the system ask for both. Answers the name of the error, if any. */
async function tryDevices(): Promise<string> {
  const [provider, streams] = [injector.get('device.provider'), injector.get('media.stream.service')];
  try {
    const [video, audio] = await Promise.all([provider.getVideoInput(), provider.getAudioInput()]);
    // The stream serves to make the system ask, and is closed as soon as it is there.
    streams.close(await streams.getMediaStream({ video, audio }));
    return '';
  } catch (error) {
    log.error('Camera and microphone cannot be used', error);
    return nameOf(error);
  }
}

/** An effect whose picture was not stored would keep the camera off in every call. */
function takeEffectBack(before: EffectRecord): boolean {
  const { media } = injector.get('settings.model');
  const { type, uploaded, background } = media.effect;
  // With a ChromaKey effect whose uploaded picture 'p1' has no source, the former effect returns
  // and the answer is true. Effects of other types, or without an upload, stay as they are.
  const isLost = type === EffectType.ChromaKey && Boolean(uploaded) && !media.backgroundSource(background ?? '');
  if (isLost) media.set({ effect: before }, { silent: true });
  return isLost;
}
