/*
 * Routes what happens around the composer, such as requests to edit or reply, the Escape key, new
 * attachments and deleted messages, to the edit mode, the forward mode or the state itself. All of
 * them share one ComposerState, whose intent says what is held at the moment. A mode that is in
 * the way is ended or moved aside before the next one begins, and the draft is updated and the
 * field focused afterwards where needed. resume picks up unfinished work for the room, and release
 * stores it again.
 */
import { ignoreEscape } from '../../components/focus';
import { isKeyClaimed } from '../../components/view';
import { APP_EVENTS, channel, createEvents, eventBus } from '../../core/bus';
import { copyOf, isLocalCopy, MESSAGE_TYPE, type MessageAttributes, MessageModel } from '../../records/messages';
import type { FieldDraft } from '../drafts/FieldDraft';
import { bringBackFormer } from '../drafts/putBack';
import { keptEdit, unfinishedWork } from '../drafts/unfinishedWork';
import type { TextEditorModel } from '../editor/TextEditorModel';
import type { ComposerState } from './ComposerState';
import { EditMode } from './EditMode';
import { ForwardMode } from './ForwardMode';
import { KEYBOARD_TYPES } from './keyboardTypes';

const chats = channel('chats-channel');
const EDITABLE_BY_KEY: unknown[] = [MESSAGE_TYPE.TEXT, MESSAGE_TYPE.FILE];

/**
 * Every change of the composer's mode. The field's text stays through all of them, except that an edit or a share puts
 * it aside for as long as it lasts.
 */
export class ModeSwitch {
  readonly edit: EditMode;
  readonly forward: ForwardMode;
  private readonly listener = createEvents();

  constructor(
    private readonly state: ComposerState,
    private readonly editor: TextEditorModel,
    private readonly drafts: FieldDraft,
  ) {
    // Both modes get the same closing step. The edit mode is built first because the forward mode
    // needs it to end edits.
    const settle = () => this.settle();
    this.edit = new EditMode(state, editor, settle);
    this.forward = new ForwardMode(state, editor, drafts, this.edit, settle);
    this.listener
      .listenTo(eventBus, {
        [APP_EVENTS.EDIT_MESSAGE]: (message?: MessageModel) => message && this.startEdit(message),
        [APP_EVENTS.REPLY_MESSAGE]: (message?: MessageModel) => message && this.startReply(message),
        [APP_EVENTS.NEW_MESSAGE_REVIEW]: (preview?: MessageAttributes) =>
          preview && this.attach(new MessageModel(preview)),
      })
      .listenTo(chats, APP_EVENTS.MESSAGE_REPLY_CLOSE, () => this.closeMessageReply())
      .listenTo(unfinishedWork.events, 'back', (roomID: string) => roomID === state.roomID && this.takeBackFiles())
      .listenTo(state.events, 'destroy:message', (message: MessageModel) => this.forgetDeleted(message));
    chats.reply(APP_EVENTS.MESSAGE_REPLY_MODEL, this.getReplyTarget);
  }

  /** The chat itself closes only when nothing else is open. */
  get hearsEscape(): boolean {
    // Escape is heard here for whatever the composer has open, even if the key is claimed
    // elsewhere. With nothing open, an existing claim on the key wins.
    const { keyboardType, intent } = this.state;
    const isBusy = keyboardType === KEYBOARD_TYPES.REPLY || keyboardType === KEYBOARD_TYPES.EDIT;
    return isBusy || intent.forwardMessages.length > 0 || intent.isPicking || intent.isNext || !isKeyClaimed('escape');
  }

  handleEscape(): void {
    // The first match takes the key, so one press ends one thing. In the last branch the dialog
    // closes if no targets are being picked, or if leaveChoice reports the choice over: with no
    // targets ticked it returns true and the chat closes too, with two ticked it asks a question,
    // returns false and the chat stays.
    const { keyboardType, intent } = this.state;
    if (keyboardType === KEYBOARD_TYPES.REPLY) this.closeMessageReply();
    else if (keyboardType === KEYBOARD_TYPES.EDIT) this.closeMessageEdit();
    else if (intent.isNext) this.edit.leave();
    else if (intent.forwardMessages.length > 0) this.forward.leaveChoice();
    else if (!intent.isPicking || this.forward.leaveChoice()) eventBus.trigger(APP_EVENTS.CLOSE_CURRENT_DIALOG);
  }

  editLastMessage(): void {
    // A key that strays into the comment for other chats must not end their forward.
    if (this.state.isReadOnly || this.state.intent.isPicking) return;
    const last = chats.request(APP_EVENTS.LAST_MESSAGE);
    // There may be no last message at all, and local copies are left out along with types not
    // listed above.
    const isEditable = last && EDITABLE_BY_KEY.includes(last.get('type')) && !isLocalCopy(last.attributes);
    if (isEditable) eventBus.trigger(APP_EVENTS.EDIT_MESSAGE, last);
  }

  closeMessageReply(): void {
    // Without a reply there is nothing to close, and returning here keeps the focus where it is.
    if (!this.state.intent.replyMessage) return;
    this.state.update({ replyMessage: undefined });
    this.settle();
  }

  closeMessageReplyMedia(): void {
    this.state.dropAttachments();
    this.editor.focusEnd();
  }

  closeMessageEdit(): void {
    this.edit.close();
    this.editor.focusEnd();
  }

  closeMessageMedia(): void {
    this.state.dropAttachments();
    // The reply goes first, because closeMessageForward settles at its end, even with no forward
    // to leave, and so updates the draft for both changes.
    this.state.update({ replyMessage: undefined });
    this.forward.closeMessageForward();
  }

  /** A file ends an edit, whose text becomes its caption. */
  attach(attachment: MessageModel): void {
    const { edit, isNext } = this.state.intent;
    if (edit || isNext) {
      this.edit.turnIntoCaption();
      this.drafts.updateDraft();
    }
    // Read anew from the state, since ending the edit above may have changed the intent. The
    // contact's text stays in the field beside the file.
    if (this.state.intent.contact) this.forward.leave(true);
    this.state.attachments.add(attachment);
    this.editor.enter();
  }

  /** Goes on where the chat was left. */
  resume(): void {
    const { roomID, isReadOnly, chat } = this.state;
    if (isReadOnly) {
      unfinishedWork.letReload(roomID);
      return;
    }
    // The kept edit is used only when the stored work has none of its own, and stored work may be
    // missing altogether.
    const { attachments = [], edit = keptEdit(roomID) } = unfinishedWork.take(roomID) ?? {};
    this.state.attachments.add(attachments);
    if (edit) this.edit.resume(edit);
    void bringBackFormer(chat);
  }

  release(): void {
    // Listening stops first, so that nothing triggered while the modes are released comes back in
    // here. The edit is taken before the forward is released, because that can still refill the
    // field.
    this.listener.stopListening();
    chats.stopReplying(APP_EVENTS.MESSAGE_REPLY_MODEL, this.getReplyTarget);
    const { attachments, roomID, isReadOnly } = this.state;
    const edit = this.edit.release();
    if (!isReadOnly) unfinishedWork.keep(roomID, { attachments: attachments.handOver(), edit });
    this.forward.release();
  }

  private readonly getReplyTarget = () => this.state.replyTarget;

  private startEdit(message: MessageModel): void {
    // Asking again for the message already being edited only returns the focus, so changes typed
    // so far survive.
    if (message.id === this.state.intent.edit?.id && !this.edit.answer) {
      this.editor.focusEnd();
      return;
    }
    this.edit.end();
    // Making way can refill the field, so it has to happen before the new edit starts.
    this.forward.makeWay();
    this.edit.start(message);
    this.drafts.updateDraft();
  }

  private startReply(message: MessageModel): void {
    this.edit.end();
    // Unlike an edit, a reply does not let a forward wait beneath it: the forward is dropped,
    // while a contact's words stay as text.
    this.forward.leave(true);
    this.state.update({ replyMessage: copyOf(message) });
    this.settle();
  }

  private takeBackFiles(): void {
    if (this.state.isReadOnly) return;
    // Put in front of whatever has been attached since.
    this.state.attachments.add(unfinishedWork.take(this.state.roomID)?.attachments ?? [], { at: 0 });
  }

  private forgetDeleted(message: MessageModel): void {
    const { keyboardType } = this.state;
    const { replyMessage, forwardMessages, edit } = this.state.intent;
    // Messages are compared by identity, not by id. From [a, b] losing a leaves [b] and the
    // forward goes on; from [a] nothing is left, and the comment is ended before the branches
    // below, since the one for an open edit merely empties the list.
    const others = forwardMessages.filter((other) => other !== message);
    // The server would refuse the edit for ever.
    if (others.length === 0 && forwardMessages.length > 0) this.forward.endComment();
    if (message === edit) this.edit.end(true);
    else if (message === replyMessage) this.state.update({ replyMessage: undefined });
    else if (edit || others.length > 0) this.state.update({ forwardMessages: others });
    else this.forward.leave();
    // The constant holds the type from before the deletion, so this runs only if losing the
    // message changed the mode.
    if (this.state.keyboardType !== keyboardType) ignoreEscape();
    this.drafts.updateDraft();
  }

  private settle(): void {
    this.drafts.updateDraft();
    this.editor.focusEnd();
  }
}
