import { loggable } from '../../connection/logging';
import { loginUserManager } from '../../connection/session';
import { currentOwner } from '../../connection/socket';
import { APP_EVENTS, eventBus } from '../../core/bus';
import { log } from '../../core/logging';
import { dropAbandoned } from '../unsent/dropAbandoned';
import { dropDelivered } from '../unsent/dropDelivered';
import { keptFiles } from '../unsent/keptFiles';
import { unsentMessages } from '../unsent/unsentMessages';
import { UploadModel } from './UploadModel';

/**
 * Begins anew with the files that a quit, a crash, a reload or the end of the session has kept from the server.
 * `beforehand` still finds everything that was unsent.
 */
export async function resumeUploads(beforehand?: () => Promise<void>): Promise<void> {
  const isSameSession = loginUserManager.watchSession();
  const unsentIds = () => unsentMessages.all().map(({ _id }) => _id);
  // They may leave, and be confirmed, while the files are read.
  const waitingIds = unsentIds();
  await keptFiles.settle();
  await beforehand?.();
  await dropDelivered();
  const files = [];
  for (const { message, options, open } of await keptFiles.read()) {
    // The file has arrived, and its message waits for the line or the echo.
    if ([...waitingIds, ...unsentIds()].includes(message.socket.localID)) continue;
    const opened = await open().catch((error) => log.error('An unsent file is unreadable:', loggable(error)));
    if (opened) files.push({ message, options, ...opened });
  }
  if (!isSameSession()) return;
  // All at once, as they were sent: so their messages leave in that order.
  for (const { message, options, content, preview } of files) {
    const { file } = message.socket;
    if (preview && file) file.tempThumb = Object.assign(file.tempThumb ?? {}, { file: preview });
    new UploadModel(message, content, options).begin();
  }
}

/** Now, if somebody is signed in, and once after each sign-in. */
export function resumeInEachSession(beforehand: () => Promise<void>): void {
  let isResumed = () => false;
  const resume = () => {
    if (isResumed() || !currentOwner()) return;
    isResumed = loginUserManager.watchSession();
    void resumeUploads(beforehand).then(dropAbandoned);
  };
  eventBus.on(APP_EVENTS.USER_LOGIN, resume);
  resume();
}
