/*
 * Opens a context menu for one participant of a call and carries out what is chosen in it. On
 * render, menuItems decides which entries are offered and gets callbacks that lead back to the
 * methods here. Those methods change the shared conference state, tell the server, raise
 * application events or open a dialog. The state can change while the menu or a dialog stands
 * open, so switching pictures and asking for control check their conditions again before they act.
 */
import {
  CONTEXT_MENU_WIDTH,
  ContextMenuComponent,
  ContextMenuModel,
  type ContextMenuPosition,
  pointerOf,
} from '../../components/context-menu';
import { BaseView, View } from '../../components/view';
import { socketIOManager } from '../../connection/socket';
import { ask } from '../../core/alerts';
import { APP_EVENTS, channel, eventBus } from '../../core/bus';
import { CONFIRMATION_MODAL_MAX_WIDTH, CONFIRMATION_MODAL_SUBVIEW_ALIGN_CONTENT } from '../../core/consts';
import { localizationManager } from '../../core/i18n';
import { isSeenLarge, type Picture, seenPicture, sentPictures, showInTile, showLarge } from '../participants/pictures';
import { MediaReportView } from './MediaReportView';
import { canRequestControl, type MenuSubject, menuItems } from './menuItems';
import { openStatistics, untilMemberLeaves } from './openStatistics';
import { saveProblemReport } from './saveProblemReport';

interface MenuOptions extends Omit<MenuSubject, 'model'> {
  event?: { type?: string; clientX?: number; clientY?: number };
  /** The tile, or the menu's button in the main area. */
  $targetEl: JQuery;
  position?: ContextMenuPosition;
  isCurrentParticipant?: boolean;
}

/** The menu of somebody in the call. A dialog that it has opened outlives it, and goes with the participant. */
@View()
export class ConferenceParticipantMenuView extends BaseView<MenuSubject['model'], MenuOptions> {
  render(): this {
    const { $targetEl, event, position } = this.options;
    // The callbacks are arrow functions because menuItems takes them off this object one by one,
    // and a bare method would lose its this.
    const items = menuItems(this.subject, {
      setSpotlight: () => this.setSpotlight(),
      setSpeakerMode: () => this.setSpeakerMode(),
      toggleFullScreen: () => this.toggleFullScreen(),
      showConnectionQuality: () => this.showConnectionQuality(),
      reportUserProblem: () => this.reportUserProblem(),
      sendRemoteControlRequest: () => this.sendRemoteControlRequest(),
      switchTo: (picture) => this.switchTo(picture),
    });
    // The search covers descendants only. When the target is itself the button, nothing is found
    // and the menu hangs on the target.
    const $button = $targetEl.find('.js-drop-down-menu');
    const model = new ContextMenuModel({
      items,
      $targetEl: $button.length > 0 ? $button : $targetEl,
      ...pointerOf(event),
      position,
      width: CONTEXT_MENU_WIDTH.MIDDLE,
    });
    // Render may run again on the same view, so the former menu goes before a new one is
    // registered under the same name.
    this.removeSubview('menu');
    this.registerSubview('menu', new ContextMenuComponent({ model }).open());
    return this;
  }

  setSpotlight(): void {
    const conferenceId = this.options.conference.id;
    if (!conferenceId) return;
    const veskoUserId = this.model.id;
    socketIOManager.emit('conference_spotlite', { operationId: Date.now(), conferenceId, veskoUserId });
    // Needed apart from the next call, which returns early when neither mosaic nor full video is
    // on. When one of them is on, the event goes out twice, the second time with isSpotlight.
    this.bringToFront();
    this.setSpeakerMode();
  }

  setSpeakerMode(): void {
    const { conference, conferenceState, $targetEl } = this.options;
    const { isMosaicVideo, isFullVideo } = conferenceState.attributes;
    // With both modes off there is nothing to leave, and no event is sent.
    if (!conference.id || !(isMosaicVideo || isFullVideo)) return;
    // The search upwards begins with the target itself, so a target that is the container works
    // too.
    $targetEl.closest('.conference-window__container').removeClass('conference-window__container--mosaic-video');
    conferenceState.set({ isMosaicVideo: false, isFullVideo: false });
    this.bringToFront({ isSpotlight: true });
  }

  toggleFullScreen(): void {
    const { conferenceState } = this.options;
    // A flag that was never set counts as off, so the first toggle turns it on.
    conferenceState.set({ isFullVideo: !conferenceState.get('isFullVideo') });
    this.bringToFront();
  }

  showConnectionQuality(): void {
    openStatistics(this.model, this.options.conference);
  }

  async reportUserProblem(): Promise<void> {
    const { conference, $targetEl } = this.options;
    // The callback refers to the view that is still being made. That works because it runs on a
    // tick, after the assignment.
    const report: MediaReportView = new MediaReportView({
      handleBtnDisabled: (isDisabled) => report.trigger('ready', !isDisabled),
    });
    // While the ticks are still there.
    const save = () =>
      void saveProblemReport({
        member: this.model,
        conference,
        actionBtn: report.getAction(),
        video: $targetEl.find('.conference-participant__video')[0],
      });
    // The answer starts disabled, since no problem is ticked yet. The save callback returns
    // nothing rather than a promise, so the dialog does not wait for the pause between the two
    // looks at the media.
    await ask({
      title: `${localizationManager.get('report-user-problem')} ${this.model.get('name') ?? ''}`,
      answers: [{ title: localizationManager.get('start'), isBtnDisabled: true }],
      beforeSubmit: save,
      subview: {
        template: report,
        templateScrolling: true,
        alignContent: CONFIRMATION_MODAL_SUBVIEW_ALIGN_CONTENT.LEFT,
      },
      maxWidth: CONFIRMATION_MODAL_MAX_WIDTH.MEDIA_DIAGNOSTICS,
      until: [untilMemberLeaves(this.model, conference)],
    });
  }

  async sendRemoteControlRequest(): Promise<void> {
    const mayRequest = await ask({
      title: localizationManager.get('remote-control-request-title'),
      message: localizationManager.getFormatting('remote-control-request-message', this.model.get('name') ?? ''),
      answers: [{ title: localizationManager.get('request') }],
      until: [untilMemberLeaves(this.model, this.options.conference)],
    });
    // A dialog that was closed without consent, or because the member left, ends here without a
    // request.
    if (mayRequest) this.requestRemoteControl();
  }

  /** In the place where the member's other picture is seen now. A document makes way for it. */
  switchTo(picture: Picture): void {
    const { model, options } = this;
    const { conferenceState: state } = options;
    // It may have ended while the menu was open.
    if (!sentPictures(model).includes(picture)) return;
    if (picture === 'document') {
      // Mosaic goes off together with the choice of the document, in one set.
      state.set({ stageDocument: model.get('docSharingId'), isMosaicVideo: false });
    } else if (isSeenLarge(model, state) || seenPicture(model, state) === 'document') {
      // Reached for a camera or a screen when the member is seen large or through their document.
      // The document is cleared first, or it would keep the place that the picture is to take.
      state.set({ stageDocument: null });
      this.bringToFront();
      showLarge(model, picture);
    } else {
      // The member is seen in a tile, so the stage and its document stay as they are.
      showInTile(model, picture);
    }
  }

  private get subject(): MenuSubject {
    const { conference, conferenceState } = this.options;
    return { model: this.model, conference, conferenceState };
  }

  /** The screen may have gone, or somebody may have taken control, while the question stood open. */
  private requestRemoteControl(): void {
    if (!canRequestControl(this.subject)) return;
    eventBus.trigger(APP_EVENTS.CONFERENCE_REMOTE_CONTROL_REQUEST, { userId: this.model.get('userId') });
  }

  private bringToFront(fields?: { isSpotlight: true }): void {
    // Both ids here are the member's id in the call, such as p1. The request for remote control
    // sends the model's userId instead, such as benjamin; the two must not be mixed up.
    channel('app-channel').trigger(APP_EVENTS.CONFERENCE_ACTIVE_PARTICIPANT, {
      conferenceId: this.options.conference.id,
      userId: this.model.id,
      veskoUserId: this.model.id,
      ...fields,
    });
  }
}
