/*
 * Turns the message actions into hooks for components that hold plain records. `hookFor` makes a
 * model of the record on each call and passes it to the action, and the actions that work on lists
 * get a list of one. Going to a message needs no model, so that hook hands its function out
 * directly.
 */
import { MessageModel, type MessageRecord } from '../../records/messages';
import { openDeleteConfirmationModal } from '../deleting/openDeleteConfirmationModal';
import { sendToFavorites } from '../saving/favoritesSend';
import { repeatMessage } from '../unsent/unsentMessages';
import {
  copyMessageText,
  downloadMessageFile,
  goToMessageInChat,
  requestEdit,
  requestForward,
  requestReply,
} from './messageRequests';

/** Components hold the server's records. Nobody would end a model made of one, so it follows nothing from the start. */
function hookFor(act: (message: MessageModel) => unknown): () => (record: MessageRecord) => void {
  // Made once per hook, when the module loads, so a component gets the same function on every
  // render.
  const actOnRecord = (record: MessageRecord) => {
    const message = new MessageModel(record, { parse: true });
    message.release();
    act(message);
  };
  return () => actOnRecord;
}

export const useMessageReply = hookFor(requestReply);
export const useMessageEdit = hookFor(requestEdit);
export const useMessageForward = hookFor((message) => requestForward([message]));
export const useMessageDelete = hookFor(openDeleteConfirmationModal);
export const useMessageRepeat = hookFor(repeatMessage);
export const useMessageCopyText = hookFor(copyMessageText);
export const useMessageDownloadFile = hookFor(downloadMessageFile);
export const useMessageAddToFavourites = hookFor((message) => sendToFavorites([message]));
/**
 * The object is new on each call, but the function in it stays the same.
 */
export const useMessageGoTo = () => ({ goToMessageInChat });
