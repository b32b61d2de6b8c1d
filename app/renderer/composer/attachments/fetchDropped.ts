/*
 * Turns a dropped web address, or the JSON that describes a file on the server, into a `File`, or
 * into undefined when that fails. Both ways end in one fetch, which logs a failure instead of
 * throwing it. For a described file a placeholder is tied to the fetch by its `localID`: the
 * cancel event aborts the fetch, and success takes the placeholder away before the file is
 * returned.
 */
import * as z from 'zod/mini';
import { loggable } from '../../connection/logging';
import { APP_EVENTS, channel, eventBus } from '../../core/bus';
import { IMAGE_FILTER } from '../../core/consts';
import { log } from '../../core/logging';
import { FileUploadHelper } from '../../message-actions';
import { addressOnServer, type MessageModel } from '../../records/messages';

const FileInfoSchema = z.object({
  fileOriginalName: z.string(),
  url: z.string().check(z.startsWith('/')),
  mimeType: z.nullish(z.string()),
  size: z.nullish(z.number()),
});

/** Without token or cookies: a dropped address may be anybody's. */
async function fetchFile(address: string, name: string, type?: string, signal?: AbortSignal) {
  try {
    const answer = await fetch(address, { credentials: 'omit', referrerPolicy: 'no-referrer', signal });
    if (!answer.ok) throw new Error(`Status ${answer.status}`);
    const content = await answer.blob();
    return new File([content], name, { type: type ?? content.type });
  } catch (error) {
    // Taking out the placeholder aborts the fetch on purpose, so that is not logged as a failure.
    if (!signal?.aborted) log.error('A dropped file could not be fetched:', loggable(error));
    return undefined;
  }
}

export async function fetchDroppedAddress(address: string, name: string): Promise<File | undefined> {
  if (!/^https?:\/\//i.test(address) || !URL.canParse(address)) return undefined;
  // An empty name gives way to the host name, but the type is judged by the name as it was passed.
  return fetchFile(address, name || new URL(address).hostname, /png|jpg/i.test(name) ? 'image/png' : undefined);
}

/** A placeholder stands in the composer meanwhile. Taking it out ends the fetch; after a failure it stays. */
export async function fetchDroppedMedia(fileInfo: string): Promise<File | undefined> {
  const info = readFileInfo(fileInfo);
  if (!info) return undefined;
  const { fileOriginalName, url } = info;
  // With `||` an empty type, like a missing one, is replaced by what the name's ending tells.
  const mimeType = info.mimeType || pictureTypeOf(fileOriginalName);
  const { localID } = FileUploadHelper.createModelForDragAndDrop({ fileOriginalName, mimeType, size: info.size ?? 0 });

  const fetching = new AbortController();
  const cancel = (attachment: MessageModel) => attachment.get('localID') === localID && fetching.abort();
  channel('dragAndDrop-channel').on(APP_EVENTS.DRAG_AND_DROP_FETCH_CANCEL, cancel);
  const file = await fetchFile(addressOnServer(url), fileOriginalName, mimeType, fetching.signal);
  // The listener goes first, because removing the placeholder below fires the same cancel event
  // for this `localID`.
  channel('dragAndDrop-channel').off(APP_EVENTS.DRAG_AND_DROP_FETCH_CANCEL, cancel);
  if (file && localID) eventBus.trigger(APP_EVENTS.DELETE_MESSAGES_MEDIA_KEYBOARD, localID);
  return file;
}

function readFileInfo(text: string) {
  try {
    return FileInfoSchema.parse(JSON.parse(text));
  } catch {
    log.error('A dropped item names no file on the server');
    return undefined;
  }
}

function pictureTypeOf(name: string): string | undefined {
  // 'Scan.JPG' becomes image/jpg and, if the filter knows it, image/jpeg. A name without a dot is
  // taken whole as the ending.
  const type = `image/${name.split('.').at(-1)}`.toLowerCase();
  return IMAGE_FILTER.test(type) ? type.replace(/jpg$/, 'jpeg') : undefined;
}
