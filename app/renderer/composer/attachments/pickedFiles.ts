import { FileUploadHelper, revokeLocalAddresses } from '../../message-actions';
import { type MessageAttributes, MessageModel } from '../../records/messages';

/** Answers false for a file that cannot be sent. */
const examinations = new WeakMap<MessageModel, Promise<boolean>>();

/**
 * Stands in its place at once, and gets its preview there, whichever chat is open by then. One that cannot be sent leaves
 * whoever holds it, as if its message had been deleted.
 */
export function pickFile(file: File, more?: MessageAttributes): MessageModel {
  const attachment = new MessageModel({ ...FileUploadHelper.createPlace(file), ...more });
  let isReleased = false;
  attachment.once('release', () => {
    isReleased = true;
  });
  const examined = FileUploadHelper.examine(file).then((preview) => {
    examinations.delete(attachment);
    if (isReleased) revokeLocalAddresses(preview?.file ?? {});
    else if (preview) attachment.set({ ...preview, hasDragAndDropFile: false });
    else attachment.trigger('destroy', attachment);
    return Boolean(preview);
  });
  examinations.set(attachment, examined);
  return attachment;
}

/** Before it leaves. One that cannot be sent any more stays, for the user to see which it is. */
export function examineAgain(attachment: MessageModel): void {
  const { tempFile } = attachment.attributes;
  const answer = tempFile && !examinations.has(attachment) && FileUploadHelper.examineAgain(tempFile);
  if (answer)
    examinations.set(
      attachment,
      answer.finally(() => examinations.delete(attachment)),
    );
}

export const isBeingExamined = (attachment: MessageModel): boolean => examinations.has(attachment);

/** When none of them is being examined any more. False if one cannot be sent. */
export async function untilExamined(attachments: readonly MessageModel[]): Promise<boolean> {
  const answers = await Promise.all(attachments.map((attachment) => examinations.get(attachment) ?? true));
  return answers.every(Boolean);
}

/** It is still being fetched from the server, and nobody can send it yet. */
export function lacksContent({ attributes }: MessageModel): boolean {
  return Boolean(attributes.hasDragAndDropFile && !attributes.tempFile);
}
