import { loginUserManager } from '../connection/session';
import { appStateManager } from '../core/app-state';
import { ATTACHMENT_TYPES, NERLODOCUMENT_ACCESS_TYPES, OMBRA_MODULES, PROVIDERS, USER_TYPES } from '../core/consts';
import { checkAvailabilityOmbraModules, getMimeType } from '../core/helpers';
import type { ChatModel } from '../records/chats';
import { MESSAGE_TYPE, type MessageDocument, type MessageModel } from '../records/messages';

const areDocumentsOn = () => Boolean(appStateManager.getNerloDocuments()?.enabled);
const hasSuiteAccount = () => loginUserManager.getUserProvider() === PROVIDERS.NERLO_OMBRA;

/** Only a member who signed in through the corporate server has the suite's documents and modules. */
export function isSuiteUser(): boolean {
  return loginUserManager.getUserType() === USER_TYPES.DEFAULT && hasSuiteAccount();
}

/** Enough to show a new document in a call. */
export function hasSuiteDocuments(): boolean {
  return areDocumentsOn() && isSuiteUser();
}

/** Whether the user has a place for documents of their own. */
export function hasDocumentStorage(): boolean {
  return hasSuiteDocuments() && Boolean(checkAvailabilityOmbraModules(OMBRA_MODULES.OMBRA));
}

/** The link through which anybody may read the document. */
export function readLinkOf(record: MessageDocument | undefined): { id: string } | undefined {
  return record?.links?.find(({ accessType }) => accessType === NERLODOCUMENT_ACCESS_TYPES.READ);
}

export function canOpenDocument(record: MessageDocument | undefined): boolean {
  return areDocumentsOn() && (hasSuiteAccount() || Boolean(readLinkOf(record)));
}

/** By option, which document entries any menu of this message may have. A menu adds rules of its own. */
export function documentMenuRules({ attributes }: MessageModel, chat: ChatModel) {
  const { type, isFailed, file, nerloDocument } = attributes;
  const isPlainFile = Boolean(file?.file) && getMimeType(file?.file?.mimeType, type) === ATTACHMENT_TYPES.FILE;
  const canAnswer = !chat.isReadOnlyChat() || Boolean(chat.getUserStatus());
  const canOpen = type === MESSAGE_TYPE.NERLODOCUMENT && !isFailed && canOpenDocument(nerloDocument);
  return {
    'transform-to-document': isPlainFile && !isFailed && canAnswer && hasDocumentStorage(),
    'document-management': canOpen,
    'document-open-in-ombra': canOpen && hasDocumentStorage(),
    'document-open': canOpen,
    'document-copy': canOpen && !chat.checkSafeChat(),
  };
}
