import {
  CONTEXT_MENU_POSITION,
  CONTEXT_MENU_WIDTH,
  type ContextMenuComponent,
  INNER_OFFSETS,
} from '../components/context-menu';
import { BaseView, View } from '../components/view';
import { offlineManager } from '../connection/offline';
import { APP_EVENTS, eventBus } from '../core/bus';
import { pageReload } from '../core/connectivity';
import { CHAT_TYPES, SEND_MESSAGE_TYPE, SENDING_TYPE_CONTEXT_MENU } from '../core/consts';
import { localizationManager } from '../core/i18n';
import { Event } from '../core/mvc';
import { hasDocumentStorage } from '../documents';
import type { SendOptions } from '../message-actions';
import type { ChatModel } from '../records/chats';
import type { MessageModel } from '../records/messages';
import { AttachmentListView } from './attachments';
import { composerText } from './composerTexts';
import dialogKeyboardTemplate from './dialogKeyboardTemplate.hbs';
import { FieldDraft } from './drafts/FieldDraft';
import { OwnTyping } from './drafts/OwnTyping';
import { untilFormerIsBack } from './drafts/putBack';
import { followField } from './editor/followField';
import { TextEditorModel } from './editor/TextEditorModel';
import { LocationPicker } from './location/LocationPicker';
import { EarlyEnter } from './mentions/EarlyEnter';
import type { MentionOption } from './mentions/mentionOptions';
import { FileIntake } from './menus/FileIntake';
import { forwardMenuItems } from './menus/forwardMenu';
import { keyboardMenuItems } from './menus/keyboardMenu';
import { openMenu } from './menus/openMenu';
import { uploadMenuItems } from './menus/uploadMenu';
import { ComposerState } from './modes/ComposerState';
import type { KeyboardType } from './modes/keyboardTypes';
import { ModeStripView } from './modes/ModeStripView';
import { ModeSwitch } from './modes/ModeSwitch';
import { ComposerSender, type SendToFavorites } from './sending/ComposerSender';
import { WaitingSendsView } from './sending/WaitingSendsView';
import { showControls } from './showControls';
import { StickerPanel } from './stickers/StickerPanel';
import './DialogKeyboardView.css';

interface DialogKeyboardOptions {
  chat: ChatModel;
  sendMessageForPersonalChat: SendToFavorites;
}

const CLOSERS: [string, (modes: ModeSwitch) => void][] = [
  ['.js-close-reply', (modes) => modes.closeMessageReply()],
  ['.js-close-reply-media', (modes) => modes.closeMessageReplyMedia()],
  ['.js-close-edit', (modes) => modes.closeMessageEdit()],
  ['.js-close-forward', ({ forward }) => forward.closeMessageForward()],
  ['.js-close-share', ({ forward }) => forward.closeShareContact()],
  ['.js-close-media', (modes) => modes.closeMessageMedia()],
];
const ROOMY_MENU = { width: CONTEXT_MENU_WIDTH.MIDDLE, innerOffsets: INNER_OFFSETS.WITH_OFFSETS };

/**
 * Where the user writes, under an open chat. Its markup is made once, so the field keeps its text, caret and undo
 * history through every change of mode.
 */
@View({ className: 'dialog-keyboard__wrapper' })
export class DialogKeyboardView extends BaseView<undefined, DialogKeyboardOptions> {
  declare private state: ComposerState;
  declare private textEditor: TextEditorModel;
  declare private drafts: FieldDraft;
  declare private typing: OwnTyping;
  declare private modes: ModeSwitch;
  declare private sender: ComposerSender;
  declare private intake: FileIntake;
  declare private stickersPanel: StickerPanel;
  declare private locationPicker: LocationPicker;
  declare private earlyEnter: EarlyEnter;
  declare private fieldListeners: AbortController;
  declare private contextView?: ContextMenuComponent;
  declare private holdReload: (isNeeded: boolean) => void;

  initialize(): void {
    const { chat, sendMessageForPersonalChat } = this.options;
    this.$el.html(
      dialogKeyboardTemplate({ attachLabel: composerText('attach'), stickersLabel: composerText('stickers') }),
    );
    this.state = new ComposerState(chat);
    this.holdReload = pageReload.createHold();
    this.textEditor = new TextEditorModel(this.part('.js-message-text'), this.part('#mention-users'));
    this.drafts = new FieldDraft(this.state, this.textEditor);
    this.typing = new OwnTyping(this.state.roomID);
    this.modes = new ModeSwitch(this.state, this.textEditor, this.drafts);
    this.sender = new ComposerSender(this.state, this.textEditor, this.drafts, this.modes, sendMessageForPersonalChat);
    this.intake = new FileIntake(this.state.attachments, (attachment) => this.modes.attach(attachment));
    this.stickersPanel = new StickerPanel({ parent: this, button: this.part('.js-stickers-btn') as HTMLButtonElement });
    this.locationPicker = new LocationPicker(this.state.roomID);
    this.registerSubview('strip', new ModeStripView({ el: this.part('.js-mode-strip'), state: this.state }));
    this.registerSubview(
      'waiting',
      new WaitingSendsView({ el: this.part('.js-waiting-sends'), roomID: this.roomID }).render(),
    );
    const list = { el: this.part('.dialog-keyboard__preview-wrapper'), collection: this.state.attachments };
    this.registerSubview('attachments', new AttachmentListView({ ...list, chatModel: chat }).render());

    this.followInput();
    this.listenTo(this.state.events, { change: this.showMode, 'change:intent': () => this.renderSubview('strip') });
    this.listenTo(eventBus, APP_EVENTS.DRAG_AND_DROP, this.handleDragAndDrop);
    this.listenTo(eventBus, APP_EVENTS.FOCUS_TEXTAREA, this.onFocus);
    this.setActualData({ chat });
    this.drafts.restore();
    this.modes.resume();
  }

  get roomID(): string {
    return this.state.roomID;
  }

  get isReadOnly(): boolean {
    return this.state.isReadOnly;
  }

  get keyboardType(): KeyboardType {
    return this.state.keyboardType;
  }

  /** The message that whatever is sent now answers. */
  get replyTarget(): MessageModel | undefined {
    return this.state.replyTarget;
  }

  get filesForUploadCollection(): ComposerState['attachments'] {
    return this.state.attachments;
  }

  render(): this {
    // A dialog that has drawn itself anew has stripped its children of their handlers.
    this.delegateEvents();
    this.showMode();
    this.onFocus();
    return this;
  }

  /** Another record of the same chat, or the same one with other settings. */
  setActualData({ chat }: { chat: ChatModel }): void {
    const hasMentions = chat.get('chatType') === CHAT_TYPES.ROOM;
    this.state.chat = chat;
    this.drafts.followChat(chat);
    this.textEditor.mentions.isMentionsAvailable = hasMentions;
    this.stopListening(undefined, 'update reset change:isFetching');
    if (hasMentions) {
      const members = chat.getChatUsers();
      const takeMembers = () => this.initEntitiesService(members.map(({ attributes }) => attributes));
      this.textEditor.mentions.areMembersComing = () => members.isFetching && !offlineManager.hasNoConnection;
      this.listenTo(members, 'update reset', takeMembers);
      // A load that begins anew ends the one before, and nothing is over yet.
      this.listenTo(members, 'change:isFetching', () => queueMicrotask(() => this.earlyEnter.settle()));
      takeMembers();
    }
    this.showMode();
  }

  initEntitiesService(members: MentionOption[]): void {
    this.textEditor.mentions.updateOptions(members);
    this.earlyEnter.settle();
  }

  sendEmoji(emoji: string): void {
    this.textEditor.addEmoji(emoji);
  }

  sendStickerMessage(url: string, options?: SendOptions): void {
    this.stickersPanel.close({ fades: false });
    this.sender.sendStickerMessage(url, options);
  }

  remove(options?: unknown): this {
    this.stopListening();
    this.fieldListeners.abort();
    this.contextView?.remove();
    this.stickersPanel.remove();
    this.locationPicker.release();
    this.intake.release();
    this.modes.release();
    this.drafts.release();
    this.typing.handleTypingOff();
    this.textEditor.destroy();
    this.state.release();
    this.holdReload(false);
    return super.remove(options);
  }

  @Event('click .js-send-message')
  handleSendClick(): void {
    this.handleSendMessage();
  }

  @Event(`click ${CLOSERS.map(([selector]) => selector).join()}`)
  handleCloseClick(event: JQuery.TriggeredEvent): void {
    const [, close] = CLOSERS.find(([selector]) => event.currentTarget.matches(selector)) ?? [];
    close?.(this.modes);
  }

  @Event('click .js-message-attachment')
  handleUploadDropMenu(event: JQuery.TriggeredEvent): void {
    const mark = (isOpen: boolean) =>
      this.$('.svg-icon__attachment').toggleClass('svg-icon__attachment--active', isOpen);
    const items = uploadMenuItems(this.state.chat, {
      uploadFile: (accept) => this.intake.uploadFile(accept),
      sendLocation: () => this.locationPicker.open(),
    });
    const width = hasDocumentStorage() ? CONTEXT_MENU_WIDTH.LARGE : CONTEXT_MENU_WIDTH.MIDDLE;
    this.contextView = openMenu(event, {
      ...ROOMY_MENU,
      width,
      items,
      isAtStart: true,
      beforeClose: () => mark(false),
    });
    mark(true);
  }

  @Event('contextmenu .js-message-text')
  renderKeyboardMenu(event: JQuery.TriggeredEvent): void {
    this.textEditor.saveRange();
    this.textEditor.saveSmartLink(event.target);
    this.contextView = openMenu(event, {
      items: keyboardMenuItems(this.textEditor),
      position: CONTEXT_MENU_POSITION.AUTO,
    });
  }

  @Event('contextmenu .js-send-message')
  renderSendMenu(event: JQuery.TriggeredEvent): void {
    const withoutSound = {
      option: SENDING_TYPE_CONTEXT_MENU.WITHOUT_SOUND,
      title: localizationManager.get('send-without-sound'),
      action: () => this.handleSendMessage({ type: SEND_MESSAGE_TYPE.WITHOUT_SOUND }),
    };
    this.contextView = openMenu(event, { items: [withoutSound] });
  }

  @Event('click .js-more-tools-forward')
  openContextMenuForward(event: JQuery.TriggeredEvent): void {
    this.contextView = openMenu(event, { ...ROOMY_MENU, items: forwardMenuItems(this.state, this.modes.forward) });
  }

  private part(selector: string): HTMLElement {
    return this.$(selector)[0] as HTMLElement;
  }

  private followInput(): void {
    this.fieldListeners = new AbortController();
    const { modes } = this;
    const { signal } = this.fieldListeners;
    this.earlyEnter = new EarlyEnter(this.textEditor, () => this.handleSendMessage());
    this.listenTo(offlineManager.events, 'lost', () => this.earlyEnter.settle());
    const owner = {
      onEnter: () => this.handleSendMessage(),
      holdsEnter: () => this.earlyEnter.press(),
      get hearsEscape() {
        return modes.hearsEscape;
      },
      onEscape: () => modes.handleEscape(),
      onUpInEmptyField: () => modes.editLastMessage(),
      onBlur: () => this.typing.handleTypingOff(),
    };
    followField(this.textEditor, owner, signal);
    // The comment for chats that are being picked is not written into this one.
    this.listenTo(this.textEditor.events, 'input', () => this.state.intent.isPicking || this.typing.handleTypingOn());
    this.listenTo(this.textEditor.events, 'input fill', this.onToggleButtonSend);
  }

  private handleSendMessage(options?: SendOptions): void {
    const isBack = untilFormerIsBack(this.roomID);
    if (isBack) {
      void isBack.then(() => this.fieldListeners.signal.aborted || this.handleSendMessage(options));
      return;
    }
    if (!this.sender.canSend()) return;
    this.sender.handleSendMessage(options);
    this.typing.handleTypingOff();
  }

  private handleDragAndDrop(files: Iterable<File>): void {
    if (this.state.chat.isReadOnlyChat()) return;
    this.modes.forward.stopPicking();
    // Now, for the caption: the previews may take a while.
    this.textEditor.enter();
    this.intake.checkCountUploadFiles(files);
  }

  /** A turn later, when the composer stands in the page, for who has opened the chat from wherever it was. */
  private onFocus(): void {
    setTimeout(() => this.textEditor.enter(document.body));
  }

  private showMode(): void {
    showControls(this.$el, this.state);
    this.stickersPanel.setStickersDisabled(this.state.hasFiles);
    this.onToggleButtonSend();
    const { edit, contact, isPicking } = this.state.intent;
    // No draft can hold these.
    this.holdReload(Boolean(edit || contact || isPicking));
  }

  private onToggleButtonSend(): void {
    const canSend = this.sender.canSend();
    const button = this.part('#send-message-btn');
    if (button.ariaDisabled === String(!canSend)) return;
    button.ariaDisabled = String(!canSend);
    button.firstElementChild?.classList.toggle('svg-icon__send--active', canSend);
  }
}
