import { uniq } from 'underscore';
import type { MessageAttributes } from '../../records/messages';
import { keptFiles } from './keptFiles';
import { storedMessages } from './storedMessages';
import { unsentMessages } from './unsentMessages';

/** Of all chats, and with the files that `resumeUploads` has not taken up yet. */
export async function everythingUnsent(): Promise<MessageAttributes[]> {
  const files = await keptFiles.read();
  const copies = [...unsentMessages.all(), ...files.map(({ message }) => message.local)];
  return uniq(copies, ({ localID }) => localID);
}

/** The user has agreed to lose it. */
export async function dropEverythingUnsent(): Promise<void> {
  const localIds = (await everythingUnsent()).flatMap(({ localID }) => localID ?? []);
  unsentMessages.drop(localIds);
  for (const localID of localIds) void keptFiles.remove(localID);
}

/** Of whoever has signed in on this machine, also while nobody is. */
export async function countUnsentOfAll(): Promise<number> {
  const copies = [...unsentMessages.all(), ...storedMessages.readAll(), ...(await keptFiles.owners())];
  return new Set(copies.map(({ localID }) => localID)).size;
}
