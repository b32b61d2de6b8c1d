import type { CallDevice, ConferenceModel, ConferenceStateModel } from '../../call-engine';
import { BaseView, View } from '../../components/view';
import { APP_EVENTS, channel, eventBus } from '../../core/bus';
import { TOOLTIP_DATA_ATTR } from '../../core/consts';
import { localizationManager } from '../../core/i18n';
import { Event, ListenToModel } from '../../core/mvc';
import { ConferenceFinishView } from '../finish';
import { conferencePanelToolsTemplate } from './templates';
import { deviceToolText, keepToolFocus, markDeviceTool, writeToolText } from './toolState';

interface PanelOptions {
  conference: ConferenceModel;
  /** Beside a service, whose view would cover a menu and the page's own tooltips. */
  hasNoMenu?: boolean;
}

const FULL_SIZE = 45;
const SMALL_SIZE = 24;

/**
 * The main controls of the running call, for a screen that covers its window. One that still rings or connects can only be
 * ended: it sets microphone, camera and speaker itself when it begins.
 */
@View({ className: 'conference-header__tools' })
export class ConferencePanelView extends BaseView<ConferenceStateModel, PanelOptions> {
  initialize(): void {
    this.listenTo(channel('socket-channel'), APP_EVENTS.UPDATE_CHAT, this.render);
    this.listenTo(this.model, 'change:isScreenShared', this.render);
    this.listenTo(this.options.conference, 'change:active change:userStatus change:isTempSpeaker', this.render);
  }

  render(): this {
    const { conference } = this.options;
    const data = {
      isRunning: Boolean(conference.get('active')),
      isCurrentUserAttendees: conference.isCurrentUserAttendees(),
      videoTooltipValue: this.getToolsTooltipValue('camera'),
      microphoneTooltipValue: this.getToolsTooltipValue('microphone'),
      isScreenShared: this.model.get('isScreenShared'),
      sharingIcon: { size: { width: SMALL_SIZE, height: SMALL_SIZE } },
      stopSharingTooltipValue: localizationManager.get('conference-tools-tooltip-stop-screen-sharing'),
      audioTooltipValue: this.getToolsTooltipValue('speaker'),
      endCallTooltipValue: localizationManager.get('conference-tools-tooltip-end-call'),
    };
    keepToolFocus(this.el, () => {
      this.$el.html(conferencePanelToolsTemplate(data));
      this.renderFinishButton();
    });
    this.showCamera();
    this.showMicrophone();
    this.showSpeaker();
    return this;
  }

  @Event('click .js-tools-camera')
  toggleCamera(): void {
    this.model.toggleCamera();
  }

  @Event('click .js-tools-microphone')
  toggleMicrophone(): void {
    this.model.toggleMicrophone();
  }

  @Event('click .js-tools-speaker')
  toggleSpeaker(): void {
    this.model.toggleSpeaker();
  }

  @Event('click .js-tools-stop-sharing')
  stopSharing(): void {
    eventBus.trigger(APP_EVENTS.CALL_TOOLS_SCREEN_SHARE, false);
  }

  @ListenToModel('change:cameraUse')
  showCamera(): void {
    this.onChangeState('camera');
  }

  @ListenToModel('change:microphoneUse')
  showMicrophone(): void {
    this.onChangeState('microphone');
  }

  @ListenToModel('change:speaker')
  showSpeaker(): void {
    this.onChangeState('speaker');
  }

  private onChangeState(kind: CallDevice): void {
    const tool = this.el.querySelector(`.conference-tools__item--${kind}`);
    writeToolText(tool, this.getToolsTooltipValue(kind));
    markDeviceTool(tool, kind, this.model.getDeviceUse(kind));
    if (this.options.hasNoMenu) this.leaveTooltipsToSystem();
  }

  private leaveTooltipsToSystem(): void {
    for (const tool of this.el.querySelectorAll<HTMLElement>(`[${TOOLTIP_DATA_ATTR}]`)) {
      tool.title = tool.getAttribute(TOOLTIP_DATA_ATTR) ?? '';
      tool.removeAttribute(TOOLTIP_DATA_ATTR);
    }
  }

  private getToolsTooltipValue(kind: CallDevice): string {
    return deviceToolText(kind, this.model.getDeviceUse(kind) !== 'off');
  }

  private renderFinishButton(): void {
    const { conference, hasNoMenu } = this.options;
    const isSmall = this.model.get('modal') || this.model.get('fullScreen');
    const view = new ConferenceFinishView({
      el: this.$('.js-tools-finish-call .conference-tools__icon-wrapper')[0],
      size: isSmall ? SMALL_SIZE : FULL_SIZE,
      roomID: conference.roomID,
      conference,
      hasNoMenu,
    });
    this.removeSubview('finish');
    this.registerSubview('finish', view.render());
  }
}
