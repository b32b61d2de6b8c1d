import { loginUserManager } from '../../connection/session';
import { APP_EVENTS, eventBus } from '../../core/bus';
import { dropDelivered } from '../unsent/dropDelivered';
import { keptFiles } from '../unsent/keptFiles';
import { unsentMessages } from '../unsent/unsentMessages';
import { UploadModel } from './UploadModel';

/** Begins anew with the files that a quit, a crash, a reload or the end of the session has kept from the server. */
export async function resumeUploads(): Promise<void> {
  const isSameSession = loginUserManager.watchSession();
  await dropDelivered();
  const files = await keptFiles.read();
  if (!isSameSession()) return;
  for (const { message, content, preview, options } of files) {
    const { localID, roomID = '', file } = message.socket;
    // The file has arrived, and its message waits for the line or the echo.
    if (unsentMessages.inRoom(roomID).some(({ _id }) => _id === localID)) continue;
    if (preview && file) file.tempThumb = Object.assign(file.tempThumb ?? {}, { file: preview });
    new UploadModel(message, content, options).begin();
  }
}

/** Now, if somebody is signed in, and once after each sign-in. */
export function resumeInEachSession(): void {
  let isResumed = () => false;
  const resume = () => {
    if (isResumed() || !loginUserManager.getToken()) return;
    isResumed = loginUserManager.watchSession();
    void resumeUploads();
  };
  eventBus.on(APP_EVENTS.USER_LOGIN, resume);
  resume();
}
