import { plainName } from '../../../shared/plainName';
import { APP_EVENTS, eventBus } from '../../core/bus';
import { pageReload } from '../../core/connectivity';
import { FILE_TYPE_MULTIPART } from '../../core/consts';
import { MESSAGE_TYPE, type MessageAttributes, type MessageModel } from '../../records/messages';
import { DocumentMessageSender } from '../documents/DocumentMessageSender';
import { buildMessage } from '../outgoing/buildMessage';
import type { SendOptions } from '../outgoing/OutgoingMessage';
import { previewRecord } from '../outgoing/previewRecord';
import { watchOpenChat } from '../outgoing/watchOpenChat';
import { keptFiles } from '../unsent/keptFiles';
import { copyPicked, isCopied } from './copyPicked';
import { examineFile, type FileFacts } from './examineFile';
import { revokeLocalAddresses, toPickedFile, withLocalAddress } from './fileRecords';
import { isReadable } from './isReadable';
import { showUploadAlert } from './showUploadAlert';
import { UploadModel } from './UploadModel';

const MAX_FILE_BYTES = 157_286_400;

interface FetchedFile {
  fileOriginalName: string;
  size?: number;
  mimeType?: string;
}

const recordOf = (content: MessageAttributes) =>
  previewRecord({
    type: MESSAGE_TYPE.FILE,
    fileUploadProgress: 0,
    isFileUploading: true,
    isSending: true,
    ...content,
  });

function publishPreview(content: MessageAttributes): MessageAttributes {
  const record = recordOf(content);
  eventBus.trigger(APP_EVENTS.NEW_MESSAGE_REVIEW, record);
  return record;
}

function plainRecord({ fileOriginalName: name, size, mimeType }: FetchedFile): MessageAttributes {
  return { file: { file: { mimeType, name, originalName: plainName(name), size } }, hasDragAndDropFile: true };
}

/** Nothing for a file that cannot be sent. The user has then been told. */
async function admit(picked: File): Promise<{ file: File; facts: FileFacts } | undefined> {
  if (picked.size > MAX_FILE_BYTES) {
    showUploadAlert('tooLarge');
  } else if (picked.size === 0) {
    showUploadAlert('empty');
  } else {
    const file = await copyPicked(picked);
    if (file) return { file, facts: await examineFile(file, file.type || FILE_TYPE_MULTIPART) };
    showUploadAlert('unreadable');
  }
  return undefined;
}

/** The engine asks the system for this type, and some systems do not know the ending in capitals, as cameras write it. */
function withType(file: File): File {
  if (file.type || !/\.mov$/i.test(file.name)) return file;
  return new File([file], file.name, { type: 'video/quicktime', lastModified: file.lastModified });
}

/** Files are examined side by side, and shown in the order in which they were picked. */
let lastPreview: Promise<unknown> = Promise.resolve();

function createNewMediaMessage(file: File): Promise<void> {
  const isSameChat = watchOpenChat();
  const shown = Promise.all([FileUploadHelper.examine(file), lastPreview]).then(([preview]) => {
    if (preview && isSameChat()) publishPreview(preview);
    else revokeLocalAddresses(preview?.file ?? {});
  });
  lastPreview = shown.catch(() => {});
  return shown;
}

/** The way from a picked file to its preview in the composer, and from there to the server. */
export const FileUploadHelper = {
  /** Shows the previews in the open chat. Whoever takes one calls `revokeLocalAddresses` in the end. */
  async handleUpload(files: Iterable<File>, callback?: () => void): Promise<void> {
    // The callback may empty a picker, and its list with it.
    const picked = [...files];
    callback?.();
    await Promise.all(picked.map(createNewMediaMessage));
  },

  /**
   * What makes a record into the file's preview, with local addresses. Nothing for a file that cannot be sent: the user
   * has then been told.
   */
  async examine(picked: File): Promise<MessageAttributes | undefined> {
    const releaseReload = pageReload.hold();
    try {
      const admitted = await admit(withType(picked));
      if (!admitted) return undefined;
      const { file, facts } = admitted;
      return { file: withLocalAddress(toPickedFile(file, facts), file), tempThumb: facts.tempThumb, tempFile: file };
    } finally {
      releaseReload();
    }
  },

  /** Nothing for one that was copied when it was picked. A longer one may have been saved anew: the user is then told. */
  examineAgain(file: File): Promise<boolean> | undefined {
    if (isCopied(file)) return undefined;
    return isReadable(file).then((isUnchanged) => {
      if (!isUnchanged) showUploadAlert('changed');
      return isUnchanged;
    });
  },

  /** For a file that nobody has examined yet. */
  createPlace(file: File): MessageAttributes {
    const { name: fileOriginalName, size, type: mimeType } = file;
    return recordOf({ ...plainRecord({ fileOriginalName, size, mimeType }), tempFile: file });
  },

  /**
   * `message` is the plain caption. False when nothing is sent: the preview and the caption should then stay. `comeBack`
   * puts them there again, for a file that changes on its way.
   */
  handleSend(
    preview: MessageAttributes,
    replyMessage?: MessageModel | null,
    options?: SendOptions,
    comeBack?: () => void,
  ): boolean {
    const { tempFile } = preview;
    const message = tempFile && buildMessage('file', { ...preview, replyMessage });
    if (message) new UploadModel(message, tempFile, options, comeBack).handleSend();
    return Boolean(message);
  },

  /** Settles when whatever has been sent by now lies on disk until it has arrived. */
  untilKept(): Promise<void> {
    return keptFiles.settle();
  },

  /** For the attachments that go along with a forward: they carry no caption and answer nothing. */
  handleUploadFiles(previews: { models: MessageModel[] }, options?: SendOptions): void {
    for (const { attributes } of [...previews.models]) {
      if (attributes.type === MESSAGE_TYPE.NERLODOCUMENT) DocumentMessageSender.sendMessage(attributes, null, options);
      else this.handleSend({ ...attributes, message: '' }, null, options);
    }
  },

  /** Shows a placeholder for a file that is still being fetched. */
  createModelForDragAndDrop(file: FetchedFile): MessageAttributes {
    return publishPreview(plainRecord(file));
  },
};
