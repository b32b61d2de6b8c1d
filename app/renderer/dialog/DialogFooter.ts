import $ from 'jquery';
import { BaseView } from '../components/view';
import { DialogKeyboardView } from '../composer';
import { appStateManager } from '../core/app-state';
import { APP_EVENTS, channel, eventBus, MVC_GLOBAL_EVENT } from '../core/bus';
import { requestForward, sendToFavorites } from '../message-actions';
import { targetChoice } from '../records/chats';
import { deletedId, MessageModel } from '../records/messages';
import { keepComposer, takeComposer } from './keptComposer';
import type { OpenChat, SelectedMessages } from './OpenChat';
import { MessageToolsView } from './selection/MessageToolsView';
import { cancelSelection, keepSelected, showIfBlocked } from './selection/selection';

/** What stands under the history: the composer, or the toolbar while messages are selected, or nothing. */
export class DialogFooter extends BaseView<undefined, { dialog: HTMLElement; chat: OpenChat }> {
  declare private selection: SelectedMessages;

  initialize(): void {
    const { collection, selectedMessagesCollection: selection } = this.options.chat;
    this.selection = selection;
    this.listenTo(selection, 'update reset', this.handleMessageSelection);
    this.listenTo(collection, 'add:row', (row) => row instanceof MessageModel && keepSelected(selection, row));
    this.listenTo(eventBus, {
      [APP_EVENTS.DRAG_AND_DROP]: this.endForward,
      [MVC_GLOBAL_EVENT.BEFORE_REDRAW]: this.letComposerStay,
      [APP_EVENTS.MESSAGE_SEND_PERSONAL_CHAT]: ({ models }) => sendToFavorites(models),
      // A selected message whose row has gone with a jump hears of its deletion no more.
      [APP_EVENTS.DELETE_MESSAGE]: (deletion) => selection.remove(selection.get(deletedId(deletion) ?? '') ?? []),
    });
    this.listenTo(targetChoice.events, { begin: this.startForward, end: this.endForward });
    this.listenTo(channel('chats-channel'), APP_EVENTS.FORWARD_MESSAGES_SELECTION, this.forwardFromElsewhere);
  }

  /** Again whenever the user's rights in the chat change. */
  render(): this {
    const { chatModel } = this.options.chat;
    this.placeComposer();

    const tools = new MessageToolsView({
      collection: this.selection,
      chat: chatModel,
      isReadOnly: chatModel.isReadOnlyChat(),
    });
    this.removeSubview('tools');
    this.registerSubview('tools', tools);
    this.part('.message-tools-wrapper').append(tools.render().el);
    if (targetChoice.isOn) tools.leaveEscape();
    this.show();
    return this;
  }

  endSelection(): void {
    cancelSelection(this.selection);
  }

  remove(): this {
    appStateManager.setCurrentContainer(false);
    return super.remove();
  }

  private part(selector: string): HTMLElement {
    return this.options.dialog.querySelector(selector) as HTMLElement;
  }

  /**
   * A read-only chat has one too, hidden: it carries forwards and shared contacts out of the chat. When the user becomes a
   * reader, the writer's composer closes as if the chat was left, and what it held waits until there is one again.
   */
  private placeComposer(): void {
    const { chatModel: chat } = this.options.chat;
    const existing = this.getSubview<DialogKeyboardView>('keyboard');
    if (existing?.isReadOnly === chat.isReadOnlyChat()) {
      existing.setActualData({ chat });
      return;
    }
    if (existing) targetChoice.cancel();
    this.removeSubview('keyboard');
    const kept = takeComposer(chat);
    if (!kept && !chat.canWrite() && !chat.isReadOnlyChatWithout()) return;
    const keyboard = kept ?? new DialogKeyboardView({ chat, sendMessageForPersonalChat: sendToFavorites });
    this.registerSubview('keyboard', keyboard);
    this.part('.dialog-keyboard').append(keyboard.el);
    // Rights change at any moment. The keys that are pressed elsewhere then must not reach the text that has come back.
    if (!existing) keyboard.render();
  }

  private letComposerStay(): void {
    const keyboard = this.getSubview<DialogKeyboardView>('keyboard');
    if (!(keyboard && this.subviews instanceof Map)) return;
    this.subviews.delete('keyboard');
    keepComposer(keyboard);
  }

  private show(): void {
    const { length } = this.selection;
    const { chatModel } = this.options.chat;
    this.part('.message-tools-wrapper').hidden = length === 0 || targetChoice.isOn;
    this.part('.dialog-keyboard').hidden = !targetChoice.isOn && (length > 0 || !chatModel.canWrite());
  }

  private handleMessageSelection(): void {
    const isSelecting = this.selection.length > 0;
    appStateManager.setCurrentContainer(isSelecting);
    for (const row of this.part('.dialog-chat').querySelectorAll('li.message')) showIfBlocked(row, this.selection);
    this.show();
    if (!isSelecting) this.focusComposer();
  }

  private focusComposer(): void {
    $(this.options.dialog).find<HTMLElement>('.js-message-text').focusEnd();
  }

  private startForward(): void {
    this.getSubview<MessageToolsView>('tools')?.leaveEscape();
    this.show();
  }

  private endForward(): void {
    this.endSelection();
    this.show();
  }

  private forwardFromElsewhere({ collection, callback }: { collection: SelectedMessages; callback?(): void }): void {
    // The callback ends the other screen's own selection, which may be the collection that it has handed over.
    const messages = [...collection.models];
    callback?.();
    this.endSelection();
    this.selection.add(messages);
    requestForward([...this.selection.models]);
  }
}
