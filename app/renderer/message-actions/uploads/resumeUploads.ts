import { dropDelivered } from '../unsent/dropDelivered';
import { keptFiles } from '../unsent/keptFiles';
import { unsentMessages } from '../unsent/unsentMessages';
import { UploadModel } from './UploadModel';

/** Begins anew with the files that a quit, a crash or a reload has kept from the server. */
export async function resumeUploads(): Promise<void> {
  await dropDelivered();
  for (const { message, content, preview, options } of await keptFiles.read()) {
    const { localID, roomID = '', file } = message.socket;
    // The file has arrived, and its message waits for the line or the echo.
    if (unsentMessages.inRoom(roomID).some(({ _id }) => _id === localID)) continue;
    if (preview && file) file.tempThumb = Object.assign(file.tempThumb ?? {}, { file: preview });
    new UploadModel(message, content, options).begin();
  }
}
