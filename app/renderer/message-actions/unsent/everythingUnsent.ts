import { uniq } from 'underscore';
import type { MessageAttributes } from '../../records/messages';
import { keptFiles } from './keptFiles';
import { unsentMessages } from './unsentMessages';

/** Of all chats, and with the files that `resumeUploads` has not taken up yet. */
export async function everythingUnsent(): Promise<MessageAttributes[]> {
  const files = await keptFiles.read();
  const copies = [...unsentMessages.all(), ...files.map(({ message }) => message.local)];
  return uniq(copies, ({ localID }) => localID);
}
