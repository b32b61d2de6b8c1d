import { handleAPIErrors, tell } from '../core/alerts';
import { openDocumentInOmbra } from '../documents';
import { getChatModelById, toggleChatInfoPanel } from '../records/chats';
import { fetchRoomInfo } from '../records/rooms';

function showUnsupportedFileTypeModal(): void {
  tell('upload-file-warning-title', 'upload-file-warning-not-supported-type');
}

/** The chat actions that several screens share. Each member lives with its feature. */
export const chatHelpers = {
  handleAPIErrors,
  getChatModelById,
  showUnsupportedFileTypeModal,
  openDocumentInOmbra,
  fetchRoomInfo,
  toggleChatInfoPanel,
};
