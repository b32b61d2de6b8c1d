import { appStateManager } from '../core/app-state';
import { APP_EVENTS, channel, eventBus } from '../core/bus';
import { PAGE_NAMES } from '../core/consts';
import { navigateToChats } from '../core/helpers';
import { navigate } from '../core/navigation';
import { requestForward, requestReply, startDeleteMessage } from '../message-actions';
import { CallHistoryChatModel } from '../records/calls';
import type { ChatModel } from '../records/chats';
import { LivingRecords, listOfAnswer, route } from '../records/living';
import type { MessageModel } from '../records/messages';
import type { MediaChat } from './MediaChat';

/** An item or a viewer: whatever has a message at hand. */
export interface MessageHolder {
  model: MessageModel;
  options: { chatModel?: MediaChat };
}

const holders = new LivingRecords<MessageHolder>();
let stopAnswering: (() => void) | undefined;

/** From the calls page. A chat that has no history cannot be opened, and the request ends there. */
function goToChat(callChat: CallHistoryChatModel, onOpened: (chat: ChatModel) => void): void {
  const chat = callChat.toChatModel();
  chat.fetch({
    success(_chat, answer) {
      if (listOfAnswer(answer).length === 0) return;
      chat.set({ isActive: true });
      appStateManager.updateCurrentChat(chat);
      navigate(PAGE_NAMES.CHATS);
      onOpened(chat);
    },
    // As the current chat it lives on.
    complete: () => chat.release(),
  });
}

export function replyTo({ model, options: { chatModel } }: MessageHolder): void {
  const reply = () => requestReply(model);
  if (chatModel instanceof CallHistoryChatModel) {
    goToChat(chatModel, (chat) => eventBus.trigger(APP_EVENTS.CHAT_SELECTED, chat, reply));
  } else reply();
}

export function forward({ model, options: { chatModel } }: MessageHolder): void {
  forwardMessages([model], chatModel, () => requestForward([model]));
}

/** Leads to the chats page first. `startHere` is the way when that page is shown already. */
export function forwardMessages(
  messages: MessageModel[],
  chatModel: MediaChat | undefined,
  startHere: () => void,
): void {
  const startWhenReady = (chat: MediaChat | undefined) =>
    channel('chats-channel').once(APP_EVENTS.CHATS_READY, () => {
      requestForward(messages);
      eventBus.trigger(APP_EVENTS.CHAT_SELECTED, chat);
    });
  if (chatModel instanceof CallHistoryChatModel) goToChat(chatModel, startWhenReady);
  else if (navigateToChats() === PAGE_NAMES.CHATS) startHere();
  else startWhenReady(chatModel);
}

function answerOnce(messageId: unknown, answer: (holder: MessageHolder) => void): void {
  const [holder] = holders.find(messageId);
  if (holder) answer(holder);
}

/** However many views show a message, a request to reply to it, forward it or delete it is answered once. */
export function holdMessage(holder: MessageHolder): void {
  holders.file(holder, holder.model.id);
  stopAnswering ??= route(eventBus, {
    [APP_EVENTS.REPLY_MESSAGE_MEDIA]: ({ _id }) => answerOnce(_id, replyTo),
    [APP_EVENTS.FORWARD_MESSAGE_MEDIA]: ({ messageID }) => answerOnce(messageID, forward),
    [APP_EVENTS.DELETE_MESSAGE_MEDIA]: ({ _id }) => answerOnce(_id, ({ model }) => startDeleteMessage(model)),
  });
}

export function dropMessage(holder: MessageHolder): void {
  holders.drop(holder);
  if (holders.size > 0) return;
  stopAnswering?.();
  stopAnswering = undefined;
}
