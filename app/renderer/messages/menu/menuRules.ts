/*
 * Decides which entries a message's menu offers. The state of the message, the chat and the user
 * is first reduced to named flags, and each entry is then a combination of them. The flags build
 * on one another: settled, then on the server, then also valid. Nothing is stored, so the answer
 * holds only for the moment of the call.
 */
import { loginUserManager } from '../../connection/session';
import { USER_TYPES } from '../../core/consts';
import { documentMenuRules } from '../../documents';
import { isUnsent } from '../../message-actions';
import { isEditable, MESSAGE_TYPE } from '../../records/messages';
import type { MessageActions } from '../actions/MessageActions';

/**
 * Taken from the returned object's keys, so an entry added there becomes a valid option name by
 * itself.
 */
export type MenuOption = keyof ReturnType<typeof availableOptions>;

export function isUploading({ model: { attributes } }: MessageActions): boolean {
  // A missing progress counts as 100, that is, as finished. A file at 40 is uploading; once it has
  // failed it is not, whatever its progress.
  const { type, fileUploadProgress = 100, isFailed } = attributes;
  return type === MESSAGE_TYPE.FILE && fileUploadProgress !== 100 && !isFailed;
}

/** Which entries the menu of a message has at this moment. */
export function availableOptions(actions: MessageActions) {
  const { model, chat } = actions;
  const { attributes } = model;
  const { isMessageNotValid, isMessageNotSupported } = model.toJSON();

  const isFailed = Boolean(attributes.isFailed);
  const isValid = !isMessageNotValid && !isMessageNotSupported;
  const isSettled = !isUploading(actions) && !isFailed;
  // A message still waiting to be sent is settled but not on the server, which is why it can be
  // copied but not replied to or forwarded.
  const isOnServer = isSettled && !isUnsent(model);
  const isSound = isOnServer && isValid;
  const isDocument = attributes.type === MESSAGE_TYPE.NERLODOCUMENT;
  const isPinned = Boolean(attributes.pinnedForAll || attributes.pinnedForSelf);

  const isGuest = loginUserManager.getUserType() === USER_TYPES.EXTERNAL;
  const isPersonal = chat.hasPersonalChat();
  const canWrite = !chat.isReadOnlyChat();
  const canTakeOut = !chat.checkSafeChat();
  // Shared by pin and unpin, which then split on isPinned, so the two are never offered together.
  const canPin = !isGuest && isValid && !isUploading(actions) && actions.isPinMessageAvailable();
  const documentRules = documentMenuRules(model, chat);
  const hasReaders = model.getIsMine() && !isPersonal && !chat.isReadOnlyChatWithout();

  // The document rules are spread first so that the keys below can override them: two of them are
  // repeated with a stricter condition, and moving the spread to the end would undo that.
  return {
    ...documentRules,
    'transform-to-document': isOnServer && documentRules['transform-to-document'],
    'go-to-message': isSound && isPersonal && Boolean(attributes.forwardRoomID),
    archive: isSound && canTakeOut && !isDocument && !isGuest && !isPersonal,
    reply: isSound && canWrite,
    forward: isSound && canTakeOut && !isDocument,
    pin: canPin && isOnServer && !isPinned,
    unpin: canPin && isPinned,
    copy: isSettled && isValid && canTakeOut,
    edit: isSound && canWrite && model.getIsMine() && isEditable(attributes),
    download: isSound && canTakeOut && attributes.type === MESSAGE_TYPE.FILE,
    select: isOnServer,
    repeat: isFailed,
    delete: canWrite,
    'document-management': isValid && documentRules['document-management'],
    detail: isSound && (hasReaders || actions.getReactionsAvailabilityFeatures().isViewReactionsAvailable),
  };
}
