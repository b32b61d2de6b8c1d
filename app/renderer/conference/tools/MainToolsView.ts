/*
 * Draws the call's main tools and keeps them in step with the call state, the granted permissions
 * and the device lists. A click goes either to the state as a request or to a device list or
 * sharing menu. The result comes back as a state change, whose handler updates the one tool in
 * place instead of rendering everything. Permissions live in one pair of flags that feed the
 * template, the tooltips and the warning style. The device listener is bound outside Backbone's
 * own bookkeeping, so the view has to end through remove().
 */
import type { CallDevice, DeviceUse } from '../../call-engine';
import { ConferenceFinishView, keepToolFocus, markDeviceTool } from '../../calls';
import { addToast } from '../../components/kit/toasts';
import { View } from '../../components/view';
import { APP_EVENTS, channel, eventBus } from '../../core/bus';
import { localizationManager } from '../../core/i18n';
import { injector } from '../../core/injector';
import { log } from '../../core/logging';
import { Event, ListenToModel } from '../../core/mvc';
import conferenceToolsSpeakerIconTemplate from './conferenceToolsSpeakerIconTemplate.hbs';
import conferenceToolsTemplate from './conferenceToolsTemplate.hbs';
import { DeviceList } from './DeviceList';
import { hasSharingMenu, openSharingMenu } from './openSharingMenu';
import { ToolsView } from './ToolsView';
import type { ToolFacts } from './toolTexts';

/**
 * Used in two directions: closest() tells whether a click hit the arrow inside a tool, and
 * querySelector() tells which device a focused tool belongs to.
 */
const ARROWS: Record<CallDevice, string> = {
  camera: '.js-tools-camera-select',
  microphone: '.js-tools-micro-select',
  speaker: '.js-tools-audio-select',
};
const SHARING_ARROW = '.js-tools-screen-select';
const DEVICES = ['camera', 'microphone', 'speaker'] as const;
/**
 * Any other state, such as 'prompt', 'denied' or undefined, counts as not granted.
 */
const isGranted = (state: unknown) => state === 'granted';

/** Camera, microphone, sharing, speaker and hang-up: what everybody needs in every placement. */
@View()
export class MainToolsView extends ToolsView {
  /**
   * These fields are only declared. Backbone calls initialize() from its constructor, and a real
   * field would be set up after that, which could reset the values to undefined.
   */
  declare permissions: { camera: boolean; microphone: boolean };
  declare private devices: Record<CallDevice, DeviceList>;
  declare private followDevices: () => void;

  initialize(): void {
    this.permissions = { camera: false, microphone: false };
    this.devices = {
      camera: new DeviceList('camera'),
      microphone: new DeviceList('microphone'),
      speaker: new DeviceList('speaker'),
    };
    for (const [kind, { select }] of Object.entries(this.devices)) this.registerSubview(`select-${kind}`, select);

    const { state, devices } = this;
    this.listenTo(state, 'change:cameraUse', this.showCamera);
    this.listenTo(state, 'change:microphoneUse', this.showMicrophone);
    this.listenTo(state, 'change:speaker', this.showSpeaker);
    // Backbone splits the names at the spaces and binds the handler to each. Sharing has no single
    // use attribute, so sharingUse works it out anew on each of these changes.
    this.listenTo(
      state,
      'change:isScreenShared change:isScreenOpening change:screenSharingParticipants',
      this.showSharing,
    );
    // The speaker list is filled asynchronously, often after render(), so its arrow has to be
    // drawn again once the items arrive.
    this.listenTo(devices.speaker.model, 'change:items', this.renderSpeakerIcon);

    const app = channel('app-channel');
    this.listenTo(app, APP_EVENTS.APP_MEDIA_CHANGED, this.resolveMediaDevices);
    this.listenTo(app, APP_EVENTS.APP_MEDIA_PERMISSION_CAMERA_CHANGED, (permission) => {
      this.permissions.camera = isGranted(permission);
      void devices.camera.update();
    });
    // The speaker list is loaded again too, because browsers tie the names of audio outputs to the
    // microphone permission.
    this.listenTo(app, APP_EVENTS.APP_MEDIA_PERMISSION_MICROPHONE_CHANGED, (permission) => {
      this.permissions.microphone = isGranted(permission);
      void devices.microphone.update();
      void devices.speaker.update();
    });
    // Kept in a field because remove() must hand over the very same function to unsubscribe.
    this.followDevices = () => this.resolveMediaDevices();
    injector.get('device.provider').addListenerOnDeviceChange(this.followDevices);
  }

  /**
   * Replaces the whole markup, so whatever was set on the old elements is lost and has to be
   * applied again below. The finish button is built in the same callback because its view takes an
   * element of the new markup.
   */
  render(): this {
    const { permissions } = this;
    const data = {
      isCurrentUserAttendees: this.model.isCurrentUserAttendees(),
      isCameraSettingAvailable: permissions.camera,
      isMicroSettingAvailable: permissions.microphone,
      isSharingSettingsAvailable: hasSharingMenu(this.state),
      videoTooltipValue: this.textOf('camera'),
      microphoneTooltipValue: this.textOf('microphone'),
      screenSharedTooltipValue: this.textOf('screenShared'),
      audioTooltipValue: this.textOf('speaker'),
      endCallTooltipValue: localizationManager.get('conference-tools-tooltip-end-call'),
    };
    keepToolFocus(this.el, () => {
      this.$el.html(conferenceToolsTemplate(data));
      this.renderFinishButton();
    });
    // The template receives texts and availability but not whether a device is on, off or opening,
    // so the tools are marked one by one afterwards. These calls go through onChangeState(), so
    // rendering also removes the microphone hint unless the temporary microphone is enabled.
    this.renderSpeakerIcon();
    this.showCamera();
    this.showMicrophone();
    this.showSpeaker();
    this.showSharing();
    return this;
  }

  /**
   * Replaces both flags and then loads all three lists without waiting for them. If the request
   * fails, both devices count as forbidden. The warning style follows at the next render or change
   * of the device's state.
   */
  async requestPermissions(): Promise<void> {
    try {
      const { camera, microphone } = await injector.get('device.provider').requestPermissions();
      this.permissions = { camera: isGranted(camera.state), microphone: isGranted(microphone.state) };
      this.resolveMediaDevices();
    } catch (error) {
      log.error('Failed while trying to request permissions:\n', error);
      this.permissions = { camera: false, microphone: false };
    }
  }

  @Event('click .js-tools-camera')
  toggleCamera(event: JQuery.TriggeredEvent): void {
    this.toggleDevice('camera', event, () => this.state.toggleCamera());
  }

  @Event('click .js-tools-microphone')
  toggleMicrophone(event: JQuery.TriggeredEvent): void {
    this.toggleDevice('microphone', event, () => {
      // Removed before the request, so a hint that is shown in answer to the toggle is not taken
      // away again. It also goes while the temporary microphone is enabled, when onChangeState()
      // would leave it.
      this.options.hint.remove();
      this.state.toggleMicrophone();
    });
  }

  @Event('click .js-tools-speaker')
  toggleSpeaker(event: JQuery.TriggeredEvent): void {
    this.toggleDevice('speaker', event, () => this.state.toggleSpeaker());
  }

  @Event('click .js-tools-share-screen')
  toggleScreenShare({ target }: JQuery.TriggeredEvent): void {
    const arrow = target.closest(SHARING_ARROW);
    const step = () => (arrow ? this.showSharingMenu(arrow) : eventBus.trigger(APP_EVENTS.CALL_TOOLS_SCREEN_SHARE));
    // The last argument is true just for a click on the tool itself while sharing is on or
    // opening. A click on the arrow passes false, whatever the sharing does.
    this.options.clicks.run('toggleScreenShare', step, !arrow && this.sharingUse !== 'off');
  }

  /** The arrows of the tools are for the pointer only. */
  @Event('keydown .conference-tools__link')
  openListByKey(event: JQuery.TriggeredEvent): void {
    if (event.key !== 'ArrowDown') return;
    const tool: Element = event.currentTarget;
    // A tool without its arrow in the markup has no list to open, so the key is ignored there.
    const kind = DEVICES.find((device) => tool.querySelector(ARROWS[device]));
    if (!kind && !tool.querySelector(SHARING_ARROW)) return;
    // Comes after the checks, so the key keeps its normal effect on tools without a list.
    event.preventDefault();
    if (kind) this.devices[kind].toggle(tool);
    else this.showSharingMenu(tool);
  }

  /**
   * Compares as booleans: a change from undefined to false does nothing, undefined to true shows
   * the toast and renders, and true to false only renders.
   */
  @ListenToModel('change:isTempSpeaker')
  handleTempSpeakerChange(): void {
    const hasFloor = Boolean(this.model.get('isTempSpeaker'));
    // The first word on it may be that the user never had it.
    if (hasFloor === Boolean(this.model.previous('isTempSpeaker'))) return;
    if (hasFloor) addToast({ children: localizationManager.get('have-the-floor') });
    this.render();
  }

  /**
   * Nothing is awaited: update() catches and logs its own errors, so one failing list does not
   * hold up the others.
   */
  resolveMediaDevices(): void {
    for (const list of Object.values(this.devices)) void list.update();
  }

  /**
   * stopListening() knows nothing of the provider's listener. Without this line the provider would
   * keep the removed view alive and go on calling it.
   */
  remove(): this {
    injector.get('device.provider').removeListenerOnDeviceChange(this.followDevices);
    return super.remove();
  }

  /**
   * The two booleans overlay the state's own attributes, so the tooltips treat a device that is
   * still opening as on, just as a click does.
   */
  protected facts(): ToolFacts {
    const [camera, microphone] = [this.isOn('camera'), this.isOn('microphone')];
    return { ...super.facts(), camera, microphone, permissions: this.permissions };
  }

  /** A device that is being opened goes off by a click, too. */
  private isOn(kind: CallDevice): boolean {
    return this.state.getDeviceUse(kind) !== 'off';
  }

  /** Every click counts at once, so the last of a burst decides. A double click on the arrow only opens the list. */
  private toggleDevice(kind: CallDevice, { target, detail }: JQuery.TriggeredEvent, toggle: () => void): void {
    // A double click arrives as two clicks with detail 1 and 2. The second is dropped, as it would
    // close the list that the first has opened. A click made by the keyboard has detail 0 and
    // passes.
    const arrow = target.closest(ARROWS[kind]);
    if (!arrow) toggle();
    else if (Number(detail) < 2) this.devices[kind].toggle(arrow);
  }

  /**
   * A running share wins over an opening one if both attributes are set.
   */
  private get sharingUse(): DeviceUse {
    const { isScreenShared, isScreenOpening } = this.state.attributes;
    if (isScreenShared) return 'on';
    return isScreenOpening ? 'opening' : 'off';
  }

  /**
   * The previous menu goes first, so at most one is registered. openSharingMenu() may return
   * nothing, and then none is.
   */
  private showSharingMenu(anchor: Element): void {
    this.removeSubview('sharing-menu');
    const menu = openSharingMenu(anchor, this.state);
    if (menu) this.registerSubview('sharing-menu', menu);
  }

  private showCamera(): void {
    this.showDevice('camera', !this.permissions.camera);
  }

  private showMicrophone(): void {
    this.showDevice('microphone', !this.permissions.microphone);
  }

  /**
   * No permission is tracked for the speaker, so it never gets the warning.
   */
  private showSpeaker(): void {
    this.showDevice('speaker', false);
  }

  private showSharing(): void {
    markDeviceTool(this.onChangeState('screenShared'), 'screenShared', this.sharingUse);
  }

  /**
   * The tool may be absent from the markup, hence the optional calls. The second argument of
   * classList.toggle() sets or clears the class outright, so repeated calls do not flip it.
   */
  private showDevice(kind: CallDevice, isForbidden: boolean): void {
    const tool = this.onChangeState(kind);
    markDeviceTool(tool, kind, this.state.getDeviceUse(kind));
    tool?.querySelector('.conference-tools__link')?.classList.toggle('tooltip-melbo--warning', isForbidden);
  }

  /**
   * Touches only the speaker's own element, so a new list does not rebuild the other tools. With
   * an empty list the template is told that there is nothing to choose.
   */
  private renderSpeakerIcon(): void {
    const isAudioSettingAvailable = this.devices.speaker.model.items.length > 0;
    this.$('.js-tools-speaker-settings').html(conferenceToolsSpeakerIconTemplate({ isAudioSettingAvailable }));
  }

  /**
   * Each render() leaves the former finish view on a discarded element, so that view is removed
   * before a new one takes the name.
   */
  private renderFinishButton(): void {
    this.removeSubview('conference-finish-view');
    const view = new ConferenceFinishView({
      el: this.$('.js-tools-finish-call .conference-tools__icon-wrapper')[0],
      roomID: this.model.roomID,
      conference: this.model,
    });
    this.registerSubview('conference-finish-view', view.render());
  }
}
