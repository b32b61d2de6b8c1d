import { APP_EVENTS, channel, eventBus } from '../core/bus';
import { PAGE_NAMES } from '../core/consts';
import { navigateToChats } from '../core/helpers';
import { requestForward, requestReply, startDeleteMessage } from '../message-actions';
import { CallHistoryChatModel, goToChat } from '../records/calls';
import type { ChatModel } from '../records/chats';
import { LivingRecords, route } from '../records/living';
import type { MessageModel } from '../records/messages';
import type { MediaChat } from './MediaChat';

/** An item or a viewer: whatever has a message at hand. */
interface MessageHolder {
  model: MessageModel;
  options: { chatModel?: MediaChat };
}

const holders = new LivingRecords<MessageHolder>();
let stopAnswering: (() => void) | undefined;

/** Where the chat has no messages any more, the request ends there. */
const giveUp = () => {};

export function replyTo({ model, options: { chatModel } }: MessageHolder): void {
  const reply = () => requestReply(model);
  if (chatModel instanceof CallHistoryChatModel) {
    const onOpened = (chat: ChatModel) => eventBus.trigger(APP_EVENTS.CHAT_SELECTED, chat, reply);
    goToChat(chatModel, { onOpened, onMissing: giveUp });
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
  if (chatModel instanceof CallHistoryChatModel) goToChat(chatModel, { onOpened: startWhenReady, onMissing: giveUp });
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
