/*
 * Shows a photo with its neighbours a step away, drawing from entries that the gallery service
 * fetches and caches. An entry may be drawn before its answer has come: the frame then stays
 * empty, and the change of "fetched" draws it again. From there the picture loads on its own, is
 * placed in the frame, and gets its zoom after a short delay. When the gallery changes or the
 * connection returns, a fresh entry is asked for behind the one on screen, and steps are taken
 * from the fresh one.
 */
import { takeFocus } from '../../../components/focus';
import { View } from '../../../components/view';
import { APP_EVENTS, channel, eventBus, SOCKET_IS_BACK } from '../../../core/bus';
import { localizationManager } from '../../../core/i18n';
import { Event } from '../../../core/mvc';
import { isVast } from '../../../core/pictures';
import { addressOnServer, type MessageRecord } from '../../../records/messages';
import { mediaLabels } from '../../mediaTexts';
import { attachZoom, markTall, type Zoom } from '../frame/attachZoom';
import { MediaViewer } from '../frame/MediaViewer';
import { sharpenDrawing } from '../frame/sharpenDrawing';
import { ImageGalleryService } from './ImageGalleryService';
import template from './ImageModalView.hbs';
import type { MediaImageModel } from './MediaImageModel';

const ZOOM_DELAY_MS = 500;
const KEYS = { LEFT: 37, RIGHT: 39, KEYPAD_PLUS: 107, KEYPAD_MINUS: 109 };

/** One photo over the whole window. Its place and its neighbours are the server's: nothing is ordered here. */
@View({ className: 'popup-layout', escapeEvent: 'imageGalleryModal' })
export class ImageModalView extends MediaViewer<undefined, { modelId: string }> {
  /**
   * These fields are only declared because initialize fills them. A true class field is set up
   * after the base constructor returns, and would wipe what initialize, called from there as in
   * Backbone, had stored.
   */
  declare private entry: MediaImageModel;
  /** The entry whose answer is drawn next. After a new photo it is a fresh one, while the old one stays on screen. */
  declare private awaited?: MediaImageModel;
  declare private picture?: HTMLImageElement;
  declare private stopSharpening?: () => void;
  declare private zoom?: Zoom;
  declare private zoomTimer?: number;
  declare private keys: AbortController;

  initialize(): void {
    super.initialize();
    this.$el.attr('aria-label', localizationManager.get('image-view-photo'));
    this.entry = ImageGalleryService.appendImage(this.options.modelId);
    this.awaitAnswer(this.entry);
    ImageGalleryService.onClose = () => this.remove();
    // The service has room for one callback, and this empties it whoever set it. An old viewer
    // must therefore be gone before the next is created, as openViewer sees to.
    this.once('remove', () => {
      ImageGalleryService.onClose = undefined;
    });

    this.keys = new AbortController();
    // It hangs on the document, not on the view's element, so remove has to abort it.
    document.addEventListener('keyup', (event) => this.handleKey(event), { signal: this.keys.signal });
    this.listenTo(eventBus, APP_EVENTS.UPDATE_DIALOG_GALLERY, this.askAfresh);
    this.listenTo(channel('socket-channel'), SOCKET_IS_BACK, this.askAfresh);
  }

  render(): this {
    const data = this.entry.toJSON();
    // Noted before the markup is replaced, so that a user who steps by keyboard finds the focus on
    // the same arrow again.
    const focusedArrow = ['.js-prev-image', '.js-next-image'].find((arrow) => this.$(arrow).is(':focus'));

    this.removeZoom();
    this.$el.html(template({ ...data, ...this.frameData() }));
    this.showPlace();
    this.renderPicture(data.fileUrl && addressOnServer(data.fileUrl));
    // Not before the answer: until then the service still takes the last photo that was drawn as
    // the current one.
    if (data.fetched) ImageGalleryService.currentImageID = this.messageId;

    takeFocus(this.el);
    if (focusedArrow) takeFocus(this.$(focusedArrow)[0]);
    return this;
  }

  remove(options?: unknown): this {
    this.keys.abort();
    this.removeZoom();
    this.leavePicture();
    return super.remove(options);
  }

  @Event('click .js-prev-image')
  showPrevious(): void {
    this.step('prevImageMessageId');
  }

  @Event('click .js-next-image')
  showNext(): void {
    this.step('nextImageMessageId');
  }

  @Event('click .media-gallery__view')
  keepClick(event: JQuery.TriggeredEvent): void {
    event.stopPropagation();
  }

  protected get messageId(): string {
    return this.entry.messageId;
  }

  protected get message(): MessageRecord {
    return this.entry.get('message') ?? {};
  }

  private get isPictureLost(): boolean {
    // A failed image is "complete" but has no width; one that is still loading is not complete.
    return this.picture?.complete === true && !this.picture.naturalWidth;
  }

  /** Among the chat's photos, which come and go while the user looks at this one. */
  private showPlace(): void {
    const { position, total, prevImage, nextImage } = this.entry.toJSON();
    const [photo, of] = ['image-view-photo', 'image-view-of'].map((key) => localizationManager.get(key));
    this.$('.media-view__counter').text([photo, position, of, total].join(' '));
    this.$('.js-prev-image').toggleClass('media-view__round--absent', !prevImage);
    this.$('.js-next-image').toggleClass('media-view__round--absent', !nextImage);
  }

  private handleKey({ keyCode }: KeyboardEvent): void {
    if (keyCode === KEYS.LEFT) this.showPrevious();
    if (keyCode === KEYS.RIGHT) this.showNext();
    if (keyCode === KEYS.KEYPAD_PLUS) this.zoom?.zoomIn();
    if (keyCode === KEYS.KEYPAD_MINUS) this.zoom?.zoomOut();
  }

  /** While the neighbours are being asked for again, the known one may be gone. */
  private step(to: 'prevImageMessageId' | 'nextImageMessageId'): void {
    // With a fresh entry under way, the step waits for its answer. An entry that is itself on
    // screen is asked at once, and one without an answer or a neighbour on that side leads
    // nowhere.
    const { awaited = this.entry } = this;
    const go = () => {
      const messageId = awaited.get(to);
      if (!messageId) return;
      this.entry = ImageGalleryService.getImage(messageId);
      this.awaitAnswer(this.entry);
      this.render();
    };
    if (awaited === this.entry || awaited.get('fetched')) go();
    else this.listenToOnce(awaited, 'change:fetched', go);
  }

  private askAfresh(): void {
    ImageGalleryService.refresh();
    // The refresh comes first, or the cached entry would be handed back. The flag tells the
    // service that the photo has been seen, so if the server no longer has it, the viewer just
    // closes, without an alert.
    this.awaitAnswer(ImageGalleryService.appendImage(this.messageId, this.entry.get('fetched')));
  }

  private awaitAnswer(entry: MediaImageModel): void {
    // This also drops a step that was still waiting for the former entry.
    if (this.awaited) this.stopListening(this.awaited);
    this.awaited = entry;
    this.listenTo(entry, 'change:fetched', () => {
      const { entry: before } = this;
      // True for a fresh answer about the photo already drawn, as after an outage: only the
      // counter and the arrows change. On first opening both entries are the same object, so
      // everything is drawn.
      const isShown = before !== entry && before.get('fetched') && before.messageId === entry.messageId;
      this.entry = entry;
      // Drawn anew, it would lose the place that the user has scrolled and zoomed to.
      if (isShown && !this.isPictureLost) this.showPlace();
      else this.render();
    });
    this.listenTo(entry, 'error', () => {
      if (!this.entry.get('fetched')) this.showFailure();
    });
  }

  /** Loaded apart from the page, so that the frame never shows half a picture. */
  private renderPicture(address: string | undefined): void {
    // The same photo drawn again keeps its loaded element, and any sharpening goes on. A failed
    // one has no width and is loaded anew.
    if (this.picture?.naturalWidth && this.picture.getAttribute('src') === address) {
      this.placePicture(this.picture);
      return;
    }
    this.leavePicture();
    if (!address) return;

    const picture = Object.assign(new Image(), { className: 'media-gallery__image', draggable: false, src: address });
    const { originalName = '', mimeType } = this.message.file?.file ?? {};
    picture.alt = originalName;
    const fail = () => this.picture === picture && this.showFailure();
    const show = () => {
      if (isVast(picture)) return fail();
      // The user may have stepped on while it loaded; a late picture must not replace the newer
      // one.
      if (this.picture !== picture) return;
      this.placePicture(picture);
      this.stopSharpening = sharpenDrawing(picture, mimeType);
    };
    // Once: a drawing loads again as it gets sharper, and keeps its zoom.
    picture.addEventListener('load', show, { once: true });
    picture.onerror = fail;
    this.picture = picture;
  }

  private leavePicture(): void {
    this.stopSharpening?.();
    this.picture = undefined;
  }

  private placePicture(picture: HTMLImageElement): void {
    const frame = this.$('.media-gallery__frame')[0];
    if (!frame) return;
    this.removeZoom();
    frame.replaceChildren(picture);
    // Only now, because the mark is set on the parent, which the picture has just been given.
    markTall(picture);
    this.zoomTimer = window.setTimeout(() => {
      this.zoom = attachZoom(picture, { isContained: true });
    }, ZOOM_DELAY_MS);
  }

  private showFailure(): void {
    this.$('.media-view__notice').attr('role', 'alert').text(mediaLabels().failedToLoadImage);
  }

  private removeZoom(): void {
    // The zoom may be still to come, attached or absent, and all three end here. A timer left
    // running would attach a zoom to a frame that has been replaced.
    clearTimeout(this.zoomTimer);
    this.zoom?.destroy();
    this.zoom = undefined;
  }
}
