import { APP_EVENTS, eventBus } from '../../core/bus';
import { pageReload } from '../../core/connectivity';
import { FILE_TYPE_MULTIPART } from '../../core/consts';
import { MESSAGE_TYPE, type MessageAttributes, type MessageModel } from '../../records/messages';
import { DocumentMessageSender } from '../documents/DocumentMessageSender';
import { buildMessage } from '../outgoing/buildMessage';
import type { SendOptions } from '../outgoing/OutgoingMessage';
import { previewRecord } from '../outgoing/previewRecord';
import { watchOpenChat } from '../outgoing/watchOpenChat';
import { examineFile, type FileFacts } from './examineFile';
import { toPickedFile, withLocalAddress } from './fileRecords';
import { isReadable } from './isReadable';
import { showUploadAlert } from './showUploadAlert';
import { UploadModel } from './UploadModel';

const MAX_FILE_BYTES = 157_286_400;

interface FetchedFile {
  fileOriginalName: string;
  size?: number;
  mimeType?: string;
}

function publishPreview(content: MessageAttributes): MessageAttributes {
  const state = { fileUploadProgress: 0, isFileUploading: true, isSending: true };
  const record = previewRecord({ type: MESSAGE_TYPE.FILE, ...state, ...content });
  eventBus.trigger(APP_EVENTS.NEW_MESSAGE_REVIEW, record);
  return record;
}

/** Nothing for a file that cannot be sent. The user has then been told. */
async function admit(file: File): Promise<FileFacts | undefined> {
  if (file.size > MAX_FILE_BYTES) showUploadAlert('tooLarge');
  else if (file.size === 0) showUploadAlert('empty');
  else if (await isReadable(file)) return examineFile(file, file.type || FILE_TYPE_MULTIPART);
  else showUploadAlert('unreadable');
  return undefined;
}

/** The engine asks the system for this type, and some systems do not know the ending in capitals, as cameras write it. */
function withType(file: File): File {
  if (file.type || !/\.mov$/i.test(file.name)) return file;
  return new File([file], file.name, { type: 'video/quicktime', lastModified: file.lastModified });
}

/** Files are examined side by side, and shown in the order in which they were picked. */
let lastPreview: Promise<unknown> = Promise.resolve();

function createNewMediaMessage(picked: File, isWanted: () => boolean): Promise<void> {
  const file = withType(picked);
  const isSameChat = watchOpenChat();
  const releaseReload = pageReload.hold();
  const shown = Promise.all([admit(file), lastPreview]).then(([facts]) => {
    if (!facts || !isSameChat() || !isWanted()) return;
    const record = withLocalAddress(toPickedFile(file, facts), file);
    publishPreview({ file: record, tempThumb: facts.tempThumb, tempFile: file });
  });
  lastPreview = shown.then(releaseReload, releaseReload);
  return shown;
}

/** The way from a picked file to its preview in the composer, and from there to the server. */
export const FileUploadHelper = {
  /**
   * Whoever takes a preview calls `revokeLocalAddresses` in the end. A sent file has an address of its own.
   * `isWanted` is asked before each preview is shown.
   */
  async handleUpload(files: Iterable<File>, callback?: () => void, isWanted = () => true): Promise<void> {
    // The callback may empty a picker, and its list with it.
    const picked = [...files];
    callback?.();
    await Promise.all(picked.map((file) => createNewMediaMessage(file, isWanted)));
  },

  /** `message` is the plain caption. False when nothing is sent: the preview and the caption should then stay. */
  handleSend(preview: MessageAttributes, replyMessage?: MessageModel | null, options?: SendOptions): boolean {
    const { tempFile } = preview;
    const message = tempFile && buildMessage('file', { ...preview, replyMessage });
    if (message) new UploadModel(message, tempFile, options).handleSend();
    return Boolean(message);
  },

  /** For the attachments that go along with a forward: they carry no caption and answer nothing. */
  handleUploadFiles(previews: { models: MessageModel[] }, options?: SendOptions): void {
    for (const { attributes } of [...previews.models]) {
      if (attributes.type === MESSAGE_TYPE.NERLODOCUMENT) DocumentMessageSender.sendMessage(attributes, null, options);
      else this.handleSend({ ...attributes, message: '' }, null, options);
    }
  },

  /** Shows a placeholder for a file that is still being fetched. */
  createModelForDragAndDrop({ fileOriginalName: name, size, mimeType }: FetchedFile): MessageAttributes {
    return publishPreview({ file: { file: { mimeType, name, originalName: name, size } }, hasDragAndDropFile: true });
  },
};
