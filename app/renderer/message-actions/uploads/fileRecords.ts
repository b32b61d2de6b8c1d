/*
 * Builds the file part of a message record for the stages of an upload. `toPickedFile` turns the
 * examined facts into a first record, `withLocalAddress` adds object URLs so that it can be shown
 * at once, and `toStoredFile` makes the version that names the finished uploads. The reduced
 * picture travels in `tempThumb` from the first stage to the last. Object URLs hold on to their
 * content, so `revokeLocalAddresses` has to follow once the record no longer shows them.
 */
import _ from 'underscore';
import { plainName } from '../../../shared/plainName';
import type { FileRecord } from '../../records/messages';
import type { FileFacts } from './examineFile';
import type { ReducedPicture } from './reducePicture';

const UPLOAD_PATH = '/api/upload/';

const isPicture = ({ file }: FileRecord) => file?.mimeType?.includes('image');
const isVideo = ({ file }: FileRecord) => file?.mimeType?.includes('video');

/** The `file` part of a picked file's preview. */
export function toPickedFile({ name, size }: File, { mimeType, frame, tempThumb, metaData }: FileFacts): FileRecord {
  const file = { mimeType, name, originalName: plainName(name), size };
  // A picture's size goes into `file.frame`, and that of its preview into `thumb.frame`. A video
  // has no `thumb`: its frame is part of `metaData`.
  if (isPicture({ file })) return { file: { ...file, frame }, thumb: { frame: tempThumb?.frame }, tempThumb };
  return isVideo({ file }) ? { file, metaData, tempThumb } : { file, ...(metaData && { metaData }) };
}

/** Lets the record show the file from this machine, until `revokeLocalAddresses`. */
export function withLocalAddress(record: FileRecord, content: File): FileRecord {
  const tempURL = URL.createObjectURL(content);
  const reduced = reducedPictureOf(record);
  // A dozen photos at full size held up the chat for seconds each time it opened.
  const preview = reduced ? URL.createObjectURL(reduced.file) : tempURL;
  // The spreads make a new record and leave the given one as it was. A picture shows its preview
  // through `thumb.name`; a video plays from `file.name` and takes its still from
  // `videoPreviewUri`.
  return {
    ...record,
    tempURL,
    ...(isPicture(record) && { thumb: { ...record.thumb, name: preview } }),
    ...(isVideo(record) && { file: { ...record.file, name: tempURL } }),
    ...(isVideo(record) && reduced && { metaData: { ...record.metaData, videoPreviewUri: preview } }),
  };
}

export function revokeLocalAddresses({ tempURL = '', thumb, metaData }: FileRecord): void {
  // Without a reduced picture, `thumb.name` equals `tempURL` and is revoked twice, which does
  // nothing the second time. Nor does it matter when the address is empty or not an object URL.
  for (const address of [tempURL, thumb?.name, metaData?.videoPreviewUri]) URL.revokeObjectURL(address ?? '');
}

export function reducedPictureOf({ tempThumb }: FileRecord): ReducedPicture | undefined {
  return tempThumb as ReducedPicture | undefined;
}

/** The `file` part that is sent, given the addresses of the finished uploads. */
export function toStoredFile(record: FileRecord, address: string, previewAddress?: string): FileRecord {
  // Besides `file`, only `metaData` is carried over, so `tempURL` and `tempThumb` stay on this
  // machine.
  const stored = { ..._.pick(record, 'metaData'), file: { ...record.file, name: storedNameOf(address) } };
  const preview = reducedPictureOf(record);
  if (!preview || !previewAddress) return stored;

  const name = storedNameOf(previewAddress);
  const { file, frame } = preview;
  if (isPicture(record)) {
    return { ...stored, thumb: { originalName: file.name, size: file.size, mimeType: file.type, name, frame } };
  }
  // The frame is that of the preview, but the type is the video's own. The uploaded still takes
  // the place of the local address in `videoPreviewUri`.
  const metaData = { ...record.metaData, frame, mimeType: record.file?.mimeType, videoPreviewUri: name };
  return { ...stored, metaData };
}

function storedNameOf(address: string): string {
  // Cuts off what stands before the upload path, then swaps the path: `host/api/upload/ab1`
  // becomes `webdav/files/ab1`. Where the path is missing, `indexOf` gives -1, `Math.max` makes it
  // 0, and the address stays whole.
  return address.slice(Math.max(0, address.indexOf(UPLOAD_PATH))).replace(UPLOAD_PATH, 'webdav/files/');
}
