import $ from 'jquery';
import { debounce } from 'underscore';
import { claimKey, type KeyClaim } from '../../components/view';
import type { CallWindow } from '../window/CallWindow';

const MOSAIC_DEBOUNCE_MS = 100;
const NAME_SHOWN_MS = 3000;

/** How the window shows the call: mosaic or one large picture, full video, and what lies over the picture. */
export class ViewModes {
  /** Without a wish it switches. Of a burst the last one counts. */
  readonly toggleMosaicVideo = debounce(
    (isMosaic: boolean | undefined = !this.callWindow.state.get('isMosaicVideo')) =>
      this.callWindow.state.set({ isMosaicVideo: isMosaic }),
    MOSAIC_DEBOUNCE_MS,
  );
  private nameTimer?: number;
  private escape?: KeyClaim;

  constructor(private readonly callWindow: CallWindow) {}

  end(): void {
    this.toggleMosaicVideo.cancel();
    clearTimeout(this.nameTimer);
    this.stopWaitingForEscape();
  }

  /** The grid changes the mosaic, too, so the look follows the state. */
  showLayout(): void {
    const { state } = this.callWindow;
    const isFullVideo = Boolean(state.get('isFullVideo'));
    this.callWindow
      .$('.conference-window__container')
      .toggleClass('conference-window__container--mosaic-video', Boolean(state.get('isMosaicVideo')) && !isFullVideo)
      .toggleClass('conference-window__container--full-video', isFullVideo);
    this.callWindow.$('.info-panel-wrapper').prop('hidden', isFullVideo);
  }

  handleToggleFullVideo(event?: JQuery.TriggeredEvent | null, isForced = false): void {
    const { state } = this.callWindow;
    const isInPicture = event && isInside(event, '.conference-window__current-participant');
    if (!isForced && event && (!isInPicture || this.callWindow.isSteering)) return;
    if (!state.get('isFullVideo')) this.callWindow.screens.removeMenu();
    // Elsewhere there is no room for it.
    if (state.get('fullScreen')) state.set({ isFullVideo: !state.get('isFullVideo') });
    else this.callWindow.onFullScreen();
  }

  toggleFullVideo(): void {
    this.showLayout();
    if (this.callWindow.state.get('isFullVideo')) {
      this.escape ??= claimKey('escape', 'conference', () => this.handleEscapeKeyPressed());
      this.stopToggleAnimation();
    } else {
      this.stopWaitingForEscape();
    }
    this.showTools(true);
    this.callWindow.handleToggleVideoBorder();
  }

  handleEscapeKeyPressed(): void {
    const { state, isSteering } = this.callWindow;
    if (isSteering) this.escape?.renew();
    if (isSteering || !state.get('isFullVideo')) return;
    state.set({ isFullVideo: false });
    this.callWindow.screens.removeMenu();
  }

  /** A click anywhere in the full video shows or hides what lies over it. */
  toggleConferenceTools(event?: JQuery.TriggeredEvent): void {
    if (event && isInside(event, '.js-drop-down-menu, .js-conference-tools')) return;
    this.showTools(!this.isOverPicture || !this.callWindow.state.get('isToolsVisible'));
  }

  handleMouseActivity(): void {
    const { state } = this.callWindow;
    clearTimeout(this.nameTimer);
    this.toggleActiveUserName();
    if (!state.get('fullScreen') || state.get('isMosaicVideo')) return;
    this.nameTimer = window.setTimeout(() => this.toggleActiveUserName(false), NAME_SHOWN_MS);
  }

  toggleActiveUserName(isShown = true): void {
    this.callWindow.$('.conference-window__current-participant .js-participant-info').prop('hidden', !isShown);
    this.callWindow.state.set({ isUserNameVisibility: isShown });
  }

  /** The panel's slide has come to its end. */
  stopToggleAnimation(): void {
    this.callWindow
      .$('.info-panel-wrapper')
      .removeClass('info-panel-wrapper--show info-panel-wrapper--hide')
      .toggleClass('info-panel-wrapper--toggle', !this.callWindow.state.get('open'));
  }

  private get isOverPicture(): boolean {
    const { state } = this.callWindow;
    const hasDocument = this.callWindow.$('.conference-window__container--document').length > 0;
    return Boolean(state.get('isFullVideo') && state.get('fullScreen')) && !hasDocument;
  }

  private showTools(isShown: boolean): void {
    const { callWindow } = this;
    callWindow.$('.conference-window__header').toggle(isShown);
    callWindow
      .$('.js-current-participant .conference-participant__control')
      .css('visibility', isShown && this.isOverPicture ? 'visible' : 'hidden');
    callWindow.state.set({ isToolsVisible: isShown });
  }

  private stopWaitingForEscape(): void {
    this.escape?.release();
    this.escape = undefined;
  }
}

const isInside = ({ target }: JQuery.TriggeredEvent, selector: string) => $(target).closest(selector).length > 0;
