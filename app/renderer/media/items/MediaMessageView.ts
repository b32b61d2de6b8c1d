import type Backbone from 'backbone';
import { CheckboxComponent, CheckboxInputModel } from '../../components/controls/checkbox';
import { keepFocus } from '../../components/focus';
import { BaseView, View } from '../../components/view';
import { channel, SOCKET_IS_BACK } from '../../core/bus';
import { CHAT_MEDIA_TYPES, MEDIA_CLASS_MAP } from '../../core/consts';
import { getRandomString } from '../../core/helpers';
import { Event } from '../../core/mvc';
import { isUnsent, repeatMessage } from '../../message-actions';
import { ACCESS_CHANGES } from '../../records/chats';
import type { MessageModel } from '../../records/messages';
import { AudioPlayerService } from '../audio/AudioPlayerService';
import { SoundPlayerStore } from '../audio/SoundPlayerStore';
import type { MediaChat } from '../MediaChat';
import { dropMessage, forward, holdMessage, replyTo } from '../messageRequests';
import { openPhotoViewer, openVideoViewer, prepareViewers } from '../viewers/openViewer';
import { askToCancelUpload } from './askToCancelUpload';
import { followTogether } from './followTogether';
import { type ItemData, type ItemRecord, itemData, refineFileKind } from './itemData';
import { LinksInSight } from './LinksInSight';
import { showUploadProgress } from './showUploadProgress';
import { messageNotSupportedTemplate, templateOfItem } from './templates';
import { watchPreview } from './watchPreview';

const { AUDIO, FILE, LINK } = CHAT_MEDIA_TYPES;

export interface MediaMessageOptions {
  /** One of `CHAT_MEDIA_TYPES`. */
  mediaType?: number;
  chatModel?: MediaChat;
  /** The item shows the quoted message of a reply. */
  isReplied?: boolean;
  /** The item is a preview in the composer. */
  isLocal?: boolean;
  /** The item stands in a list of the chat's media. */
  isChatMedia?: boolean;
  /** The messages selected in the history. */
  selectedMessagesCollection?: { length: number };
  /** The selection of the list of media. */
  selectedCollection?: Backbone.Collection<MessageModel>;
}

/** The file of one message: in a bubble, a quote, the composer or a list. All that it shows follows from its record. */
@View()
export class MediaMessageView extends BaseView<MessageModel, MediaMessageOptions> {
  declare mediaType: number;
  declare protected data: ItemData;
  declare private audio?: AudioPlayerService;
  declare private links?: LinksInSight;
  declare private drawn?: string;
  declare private stops: (() => void)[];
  declare private stopAwaitingLine?: () => void;

  initialize(): void {
    const { mediaType = FILE, chatModel, selectedCollection } = this.options;
    this.mediaType = mediaType;
    this.$el.addClass(MEDIA_CLASS_MAP[Reflect.get(this.collection ?? {}, 'mediaType')] ?? '');
    this.listenTo(this.model, 'destroy', () => this.remove());
    this.listenTo(this.model, 'change', this.render);
    this.listenTo(this.model, 'change:fileUploadProgress', this.renderUpload);

    this.stops = [];
    if (chatModel) {
      this.stops.push(
        followTogether(chatModel, ACCESS_CHANGES, () => SoundPlayerStore.getState().stop()),
        followTogether(chatModel, 'change:room.safeChat', () => this.render()),
      );
    }
    if (selectedCollection) this.stops.push(followTogether(selectedCollection, 'update reset', () => this.markBox()));
  }

  get hasSelectedMessage(): boolean {
    return Boolean(this.options.selectedMessagesCollection?.length);
  }

  render(): this {
    const { isReplied, isLocal = false } = this.options;
    this.data = this.prepareData();
    const isShowable = !this.data.isMessageNotValid && !this.data.isMessageNotSupported;
    const template = isShowable ? templateOfItem(this.mediaType, isReplied) : messageNotSupportedTemplate;

    this.removeAudio();
    keepFocus(this.el, () => {
      this.draw(template(this.data));
      if (isShowable && this.mediaType === AUDIO) this.renderAudio();
      if (isShowable && this.mediaType === LINK) this.renderLinks();
    });
    if (!isReplied && !isLocal) holdMessage(this);
    this.renderUpload();
    this.el.toggleAttribute('data-local', isLocal);
    this.el.dataset.mediaId = `message-${this.mediaType}-${getRandomString()}`;
    return this;
  }

  remove(options?: unknown): this {
    for (const stop of this.stops.splice(0)) stop();
    this.stopAwaitingLine?.();
    dropMessage(this);
    this.removeAudio();
    this.links?.remove();
    return super.remove(options);
  }

  replayMessage({ _id }: { _id: unknown }): void {
    if (_id === this.model.id) replyTo(this);
  }

  forwardMessage({ messageID }: { messageID: unknown }): void {
    if (messageID === this.model.id) forward(this);
  }

  @Event('mouseenter .media-frame__face')
  handleApproach(): void {
    void prepareViewers();
  }

  @Event('click .media-photos__link')
  openPhoto(event: JQuery.ClickEvent): void {
    event.preventDefault();
    if (this.data.canOpen && !this.hasSelectedMessage) void openPhotoViewer(this.model, this.options.chatModel);
  }

  @Event('click .js-video-open')
  openVideo(event: JQuery.ClickEvent): void {
    event.preventDefault();
    if (this.data.canOpen && !this.hasSelectedMessage) void openVideoViewer(this.model, this.options.chatModel);
  }

  @Event('click .media-audios__icon--play')
  playMedia(): void {
    this.audio?.playMedia();
  }

  @Event('click .media-audios__icon--stop')
  pauseAudioMedia(): void {
    this.audio?.pauseAudioMedia();
  }

  @Event('click .audio-progress-bar')
  pickNewProgress(event: JQuery.ClickEvent): void {
    this.audio?.pickNewProgress(event);
  }

  @Event('click .js-download-file')
  markDownload(): void {
    this.$('.download-icon').addClass('download-icon--active');
  }

  @Event('click .js-upload-cancel')
  cancelUpload(event: JQuery.ClickEvent): void {
    event.stopPropagation();
    askToCancelUpload(this.model, this.options.chatModel);
  }

  @Event('click .js-repeat-send')
  repeatSend(event: JQuery.ClickEvent): void {
    event.stopPropagation();
    repeatMessage(this.model);
  }

  private prepareData(): ItemData {
    const { isReplied, isChatMedia, chatModel } = this.options;
    const record: ItemRecord = this.model.toJSON();
    if (this.mediaType === FILE && !isReplied && !isChatMedia) this.mediaType = refineFileKind(record);

    // The reply's record has judged its quote, and left the verdict among the quote's attributes.
    const { isMessageNotValid, isMessageNotSupported }: ItemRecord = isReplied ? Object(this.model.attributes) : {};
    return itemData(
      { isMessageNotValid, isMessageNotSupported, ...record },
      {
        ...this.options,
        mediaType: this.mediaType,
        isUnsent: isUnsent(this.model),
        isSafeChat: Boolean(chatModel?.checkSafeChat()),
      },
    );
  }

  /** A read mark or a reaction leaves it as it is: its picture is not asked for again. */
  private draw(markup: string): void {
    // Links are no part of the markup.
    if (markup === this.drawn && this.mediaType !== LINK) return;
    this.drawn = markup;
    this.stopAwaitingLine?.();
    this.$el.html(markup);
    this.renderBox();
    watchPreview(this.$el, () => this.awaitLine());
  }

  /** Mostly a preview has failed because the line was cut: it is asked for again when that is back. */
  private awaitLine(): void {
    this.stopAwaitingLine = followTogether(channel('socket-channel'), SOCKET_IS_BACK, () => {
      this.drawn = undefined;
      this.render();
    });
  }

  private renderUpload(): void {
    const { isFileUploading, isFailed, fileUploadProgress = 0 } = this.model.attributes;
    const isOnItsWay = Boolean(isFileUploading && !isFailed && !this.options.isLocal && !this.options.isReplied);
    this.el.toggleAttribute('data-uploading', isOnItsWay);
    if (!isOnItsWay) return;
    showUploadProgress(this.$el, fileUploadProgress);
    // It takes the place of what the markup has there.
    this.drawn = undefined;
  }

  private renderAudio(): void {
    const { isDraggable, fileOriginalName: title, dragDropInfo } = this.data;
    this.$el.attr({ draggable: String(isDraggable), title, 'data-drag-drop': dragDropInfo });
    if (!this.options.isReplied) this.audio = new AudioPlayerService(this.el, this.model);
  }

  private renderLinks(): void {
    const [place] = this.$('.js-links');
    this.links ??= new LinksInSight();
    if (place) this.links.render(place, this.data.urls);
  }

  private removeAudio(): void {
    this.audio?.remove();
    this.audio = undefined;
  }

  private renderBox(): void {
    const { isChatMedia, selectedCollection: selection } = this.options;
    this.removeSubview('checkbox');
    if (!isChatMedia || !selection) return;

    const isChecked = selection.has(this.model);
    const model = new CheckboxInputModel({ value: 'select-media-item', viewValue: '', isChecked });
    const box = new CheckboxComponent({ model, isLikeRadio: true });
    box.on('checked', () => (selection.has(this.model) ? selection.remove(this.model) : selection.add(this.model)));
    this.setSubview('checkbox', box);
    this.$('.js-media-checkbox-wrapper').append(box.render().el);
  }

  private markBox(): void {
    const box = this.getSubview<CheckboxComponent>('checkbox');
    const isSelected = Boolean(this.options.selectedCollection?.has(this.model));
    if (box && box.model.isChecked !== isSelected) box.setCheck(isSelected);
  }
}
