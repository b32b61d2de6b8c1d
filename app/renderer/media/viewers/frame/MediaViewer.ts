/*
 * Holds the frame around one opened message: the data for its template, the tools below it, and
 * the state that must be undone when it closes. A subclass says through two getters which message
 * is open, and everything here asks them again at each use, since the photo viewer moves from one
 * message to the next. A click on a tool goes through runTool, which raises an event on the bus
 * for other code to act on and then closes the viewer.
 */
import Handlebars from 'handlebars/runtime';
import $ from 'jquery';
import { keepFocus } from '../../../components/focus';
import { BasePopupView } from '../../../components/popup';
import { appStateManager } from '../../../core/app-state';
import { APP_EVENTS, type BusEvents, type EventName, eventBus, type Payload } from '../../../core/bus';
import { Event } from '../../../core/mvc';
import { addressOnServer, downloadLink, filePath, MessageModel, type MessageRecord } from '../../../records/messages';
import { closeWithMessage } from '../../closeWithMessage';
import type { MediaChat } from '../../MediaChat';
import { mediaLabels } from '../../mediaTexts';
import { dropMessage, holdMessage } from '../../messageRequests';
import viewerBar from './bar.hbs';
import viewerClose from './close.hbs';
import './viewer.css';

Handlebars.registerPartial({ viewerBar, viewerClose });

export interface ViewerOptions {
  chatModel?: MediaChat;
  isReadOnly?: boolean;
}

/**
 * "unless" names the refusal that takes a tool away. A read-only chat keeps go-to-message,
 * download and forward; a safe one keeps go-to-message, reply and delete. Download has no hook, as
 * no handler here answers it: frameData supplies its link.
 */
const TOOLS: { hook?: string; icon: string; titleKey: string; unless?: 'isReadOnly' | 'isSafeChat' }[] = [
  { hook: 'js-go-to-message', icon: 'go-to-message', titleKey: 'dialog-context-menu-go-to-message' },
  { hook: 'js-reply-message', icon: 'reply', titleKey: 'reply-to-message', unless: 'isReadOnly' },
  { icon: 'download', titleKey: 'download', unless: 'isSafeChat' },
  { hook: 'js-media-forward', icon: 'forward', titleKey: 'forward-message', unless: 'isSafeChat' },
  { hook: 'js-delete-message', icon: 'delete', titleKey: 'delete', unless: 'isReadOnly' },
];

/** What the photo and the video viewer share: the close button, the bottom bar with its tools, and their lifetime. */
export abstract class MediaViewer<TModel extends MessageModel | undefined, Options = unknown> extends BasePopupView<
  TModel,
  ViewerOptions & Options
> {
  protected abstract get messageId(): string;
  protected abstract get message(): MessageRecord;

  initialize(): void {
    // Its code may have come long after the click, and nothing can stand beside it.
    this.isAside = false;
    super.initialize();
    this.el.tabIndex = 0;
    // Keeps the chats page from taking Escape as meant for the open chat.
    appStateManager.setCurrentContainer(true);
    this.on('remove', () => appStateManager.setCurrentContainer(false));
    const { chatModel } = this.options;
    // A function and not the value, because the id changes as the user steps through photos.
    closeWithMessage(this, chatModel, () => this.messageId);
    if (chatModel) this.listenTo(chatModel, 'change:room.safeChat', this.showTools);
  }

  @Event('click .js-media-close')
  handleClose(): void {
    this.handleCancel();
  }

  @Event('contextmenu .media-gallery__image, video')
  guardSafeChat(event: JQuery.TriggeredEvent): void {
    if (this.isSafeChat) event.preventDefault();
  }

  @Event('click .js-go-to-message')
  goToMessage(): void {
    // The photo viewer has no model, so there the plain record goes out instead.
    this.runTool(APP_EVENTS.GO_TO_MESSAGE, this.model ?? this.message);
  }

  @Event('click .js-reply-message')
  replayMessage(): void {
    this.runTool(APP_EVENTS.REPLY_MESSAGE_MEDIA, { _id: this.messageId });
  }

  @Event('click .js-media-forward')
  forwardMessage(): void {
    this.runTool(APP_EVENTS.FORWARD_MESSAGE_MEDIA, { messageID: this.messageId });
  }

  @Event('click .js-delete-message')
  deleteMessage(): void {
    this.runTool(APP_EVENTS.DELETE_MESSAGE_MEDIA, { _id: this.messageId });
  }

  protected makesWay(): boolean {
    return true;
  }

  private get isSafeChat(): boolean {
    // Asked anew each time, because the setting can change while the viewer is open. Without a
    // chat nothing counts as safe, and no tool is withheld for it.
    return Boolean(this.options.chatModel?.checkSafeChat());
  }

  /** Without the rest: a video would begin anew. */
  private showTools(): void {
    const $bar = $(viewerBar(this.frameData()));
    keepFocus(this.el, () => this.$('.media-view__tools').replaceWith($bar.find('.media-view__tools')));
  }

  protected frameData() {
    // Both may be undefined, which refuses nothing.
    const refusals = { isReadOnly: this.options.isReadOnly, isSafeChat: this.isSafeChat };
    const { user, created, file } = this.message;
    const { name = '', originalName } = file?.file ?? {};
    const avatarName = user?.avatar?.picture?.nameOnServer;
    return {
      user,
      timestamp: created,
      avatarUrl: avatarName && addressOnServer(`/api/v2/avatar/user/${avatarName}`),
      fileOriginalName: originalName,
      downloadUrl: downloadLink(filePath(name), originalName),
      tools: TOOLS.filter(({ unless }) => !unless || !refusals[unless]),
      labels: mediaLabels(),
    };
  }

  /** The message may lie far outside the loaded history: then the viewer's own record answers. */
  private runTool<Name extends EventName<BusEvents>>(name: Name, ...payload: Payload<BusEvents, Name>): void {
    // The message is held only while the event is being raised, so a listener that needs it has to
    // ask before it returns. The viewer closes last, when the listeners have run.
    const holder = { model: new MessageModel(this.message, { parse: true }), options: this.options };
    holder.model.release();
    holdMessage(holder);
    eventBus.trigger(name, ...payload);
    dropMessage(holder);
    this.handleCancel();
  }
}
