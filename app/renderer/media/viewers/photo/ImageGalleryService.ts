import { tell } from '../../../core/alerts';
import { APP_EVENTS, channel, eventBus } from '../../../core/bus';
import { localizationManager } from '../../../core/i18n';
import { route } from '../../../records/living';
import { deletedId } from '../../../records/messages';
import { closeMediaPopups } from '../../closeWithMessage';
import { MediaImageModel } from './MediaImageModel';

const PHOTOS_AHEAD = 3;
const CACHED_STEP_MS = 200;
const ALERT_MS = 20_000;

/** What the server has said of the open chat's photos. An entry in here is answered, or its request is under way. */
class ImageGallery {
  readonly collections = new Map<string, MediaImageModel>();
  /** The photo shown last. */
  currentImageID?: string;
  /** Closes the open viewer. */
  onClose?: () => void;

  private count = 0;
  private appendNextTimeout?: number;
  /** A chat's screen may be made before the one that it replaces is removed. */
  private screenCount = 0;
  private stops: (() => void)[] = [];

  init(): void {
    this.screenCount += 1;
    if (this.screenCount > 1) return;
    this.stops = [
      route(eventBus, {
        [APP_EVENTS.UPDATE_DIALOG_GALLERY]: () => this.refresh(),
        [APP_EVENTS.NEW_SHARED_MESSAGE]: () => this.refresh(),
        [APP_EVENTS.DELETE_SHARED_MESSAGE]: (message) => {
          if (message.get('file') && this.collections.has(String(message.id))) this.refresh();
        },
        [APP_EVENTS.DELETE_IMAGE_FROM_GALLERY]: (messageId) => this.handleDeletion(messageId),
        [APP_EVENTS.DELETE_MESSAGE]: (deletion) => this.handleDeletion(deletedId(deletion)),
      }),
      route(channel('socket-channel'), {
        [APP_EVENTS.SOCKET_RECONNECT]: () => this.refresh(),
        [APP_EVENTS.SOCKET_BEGINS_TO_HEAR]: () => this.refresh(),
      }),
    ];
  }

  destroy(): void {
    this.refresh();
    closeMediaPopups();
    this.screenCount = Math.max(0, this.screenCount - 1);
    if (this.screenCount > 0) return;
    for (const stop of this.stops.splice(0)) stop();
  }

  /** For a photo that is being opened: when it is new, the three after it are asked for too. */
  appendImage(messageId: string, isInSight = false): MediaImageModel {
    this.currentImageID = messageId;
    const prefetch = (entry: MediaImageModel) => {
      this.count = 0;
      this.stepBeyond(entry);
    };
    return this.getImageID(messageId) ?? this.request(messageId, prefetch, isInSight);
  }

  getImageID(messageId: string): MediaImageModel | undefined {
    return this.collections.get(messageId);
  }

  getImage(messageId: string): MediaImageModel {
    return this.getImageID(messageId) ?? this.request(messageId);
  }

  refresh(): void {
    clearTimeout(this.appendNextTimeout);
    this.collections.clear();
  }

  private request(messageId: string, onAnswer?: (entry: MediaImageModel) => void, isInSight = false): MediaImageModel {
    const entry = new MediaImageModel(messageId);
    const isCached = () => this.collections.get(messageId) === entry;
    this.collections.set(messageId, entry);
    const request = entry.fetch({
      success: () => {
        if (entry.get('fetched')) isCached() && onAnswer?.(entry);
        // It was there before the outage that has kept its deletion back.
        else if (isInSight) this.handleDeletion(messageId);
        else this.handleMissingPhoto();
      },
      // The viewer says that the photo has not come, and goes on waiting for it.
      onLost: () => (isCached() ? entry.trigger('error', entry) : request.abort()),
      error: () => {
        if (isCached()) this.collections.delete(messageId);
      },
    });
    return entry;
  }

  private stepBeyond(entry: MediaImageModel): void {
    clearTimeout(this.appendNextTimeout);
    const nextId = entry.get('nextImageMessageId');
    if (!nextId || this.count >= PHOTOS_AHEAD) return;

    const cached = this.getImageID(nextId);
    if (!cached) {
      this.request(nextId, (next) => {
        this.count += 1;
        this.stepBeyond(next);
      });
    } else if (cached.get('fetched')) {
      this.appendNextTimeout = window.setTimeout(() => {
        this.stepBeyond(cached);
        this.count += 1;
      }, CACHED_STEP_MS);
    } else {
      this.count = PHOTOS_AHEAD;
    }
  }

  private handleDeletion(messageId: string | undefined): void {
    if (!messageId) return;
    this.collections.delete(messageId);
    if (messageId === this.currentImageID) this.closeViewer();
  }

  private handleMissingPhoto(): void {
    this.closeViewer();
    this.refresh();
    void tell({
      title: localizationManager.get('unexpected-error'),
      message: localizationManager.get('getting-image-warning-message'),
      isAlert: true,
      duration: ALERT_MS,
    });
  }

  private closeViewer(): void {
    const { onClose } = this;
    this.onClose = undefined;
    onClose?.();
  }
}

export const ImageGalleryService = new ImageGallery();
