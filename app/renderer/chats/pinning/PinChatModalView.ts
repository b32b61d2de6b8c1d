/*
 * Shows a popup with one entry for each pinned chat it is given, and turns the picked entry into a
 * socket request. Rendering reduces the chats to plain data for the template; a click on an entry
 * runs through the base popup's `handleSubmit`, and `submit` reads the chosen id back from the
 * button. The pins are not changed here, only asked for.
 */
import { BasePopupView, type PopupEvent } from '../../components/popup';
import { View } from '../../components/view';
import { socketIOManager } from '../../connection/socket';
import { chatAvatar, chatKindIcon } from '../../contacts';
import { localizationManager } from '../../core/i18n';
import { Event } from '../../core/mvc';
import { CHAT_PIN_STATE, type ChatModel } from '../../records/chats';
import { cappedCount } from '../row/rowStatus';
import template from './PinChatModalView.hbs';
import './PinChatModalView.css';

function describe(chat: ChatModel) {
  const { title, description, usersCount = 0 } = chat.getChatInfo();
  // The number that picks the plural form is capped at 100, so 250 members use the form for 100. A
  // missing count is treated as 0.
  const members = `${cappedCount(usersCount)} ${localizationManager.getPluralisation('participant-plural', Math.min(usersCount, 100))}`;
  return {
    id: chat.id,
    title,
    description: chat.isRoomOrChannel() ? members : description,
    avatar: chatAvatar(chat),
    kindIcon: chatKindIcon(chat),
  };
}

/** Asks which of the pinned `chats`, given from the top of the list down, gives way to the model. */
@View({ className: 'popup-layout', escapeEvent: 'pinChatModal' })
export class PinChatModalView extends BasePopupView<ChatModel, { chats: ChatModel[] }> {
  render(): this {
    this.$el.html(template({ name: this.model.getChatInfo().title, items: this.options.chats.map(describe) }));
    return this;
  }

  @Event('click .js-cancel-btn')
  handleCancel(event?: PopupEvent): void {
    super.handleCancel(event);
  }

  @Event('click .js-select-chat')
  handleSubmit(event?: PopupEvent): void {
    super.handleSubmit(event);
  }

  submit(event: PopupEvent): void {
    // `currentTarget` is the button that carries the id, even if the click landed on something
    // inside it.
    const pinChatId = (event.currentTarget as HTMLButtonElement).value;
    // The chats are live models, so `pinned` below tells the state at the click, not at the time
    // the popup opened.
    const givenUp = this.options.chats.find(({ id }) => id === pinChatId);
    // Given up already, on another device: there is room, and nothing to swap with.
    if (givenUp?.get('pinned')) socketIOManager.emit('pinned_swap', { chatId: this.model.id, pinChatId });
    else socketIOManager.emit('pinned', { chatId: this.model.id, state: CHAT_PIN_STATE.PINNED });
  }
}
