import { tell } from '../../../core/alerts';
import { appStateManager } from '../../../core/app-state';
import { localizationManager } from '../../../core/i18n';
import { listOfAnswer } from '../../living';
import { ChatModel } from '../record/ChatModel';

const ALERT_MS = 20_000;

function showFailure(reason: 'chat-is-gone' | 'something-went-wrong'): void {
  void tell({
    title: localizationManager.get('error'),
    message: localizationManager.get(reason),
    isAlert: true,
    duration: ALERT_MS,
  });
}

export const currentChatService = {
  /** Fetches the chat that the app state names, for the caller to release. Rejects with the record when there is none. */
  async getChatByID(): Promise<ChatModel> {
    const chat = new ChatModel({ roomID: appStateManager.getCurrentChatID() });
    const isAwaited = !appStateManager.isKeptChat();
    const entries = await chat.fetch().then(listOfAnswer, () => undefined);
    if (entries?.length && !chat.has('errorMessage')) return chat;
    // A record that has ended meanwhile has lost its session, and the logout is the answer.
    if (isAwaited && !chat.hasEnded) showFailure(entries?.length === 0 ? 'chat-is-gone' : 'something-went-wrong');
    chat.release();
    throw chat;
  },

  /** The record lives for as long as it is the current chat. A chat that was opened meanwhile stays the current one. */
  async getCurrentChatPromise(): Promise<ChatModel> {
    const current = appStateManager.getCurrentChat() as ChatModel | undefined;
    if (current) return current;
    const roomID = appStateManager.getCurrentChatID();
    const isStillWanted = () => appStateManager.getCurrentChatID() === roomID && !appStateManager.getCurrentChat();
    const chat = await currentChatService.getChatByID().catch((failure) => {
      if (isStillWanted()) appStateManager.resetCurrentChat();
      throw failure;
    });
    if (isStillWanted()) appStateManager.updateCurrentChat(chat);
    chat.release();
    if (!appStateManager.getCurrentChat()) throw chat;
    return appStateManager.getCurrentChat() as ChatModel;
  },
};
