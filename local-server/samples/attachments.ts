import { readFileSync } from 'node:fs';
import { zipSync } from 'fflate';
import { found, idOf, type ServerState } from '../core';
import { findFile, type StoredFile, storeFile } from '../files/storedFiles';
import { MESSAGE_TYPE } from '../messages/content';
import { KINDS } from '../suite/documents';
import {
  ALBUM,
  CLIP,
  MELODY_SECONDS,
  MOVING_PICTURE,
  mediaAddress,
  PICTURES,
  type STICKERS,
  TUNES,
  thumbFrameOf,
} from './mediaFacts';
import type { Attachment } from './Talk';

function storeMedia(state: ServerState, fileName: string, contentType: string): StoredFile {
  return storeFile(state, `webdav/files/${idOf(fileName)}`, readFileSync(mediaAddress(fileName)), contentType);
}

function describe({ name, contentType, sizeBytes }: StoredFile, originalName: string) {
  return { name, originalName, mimeType: contentType.split(';')[0], size: sizeBytes };
}

/** For less than a minute. */
function playTime(seconds: number) {
  return { duration: `00:${String(seconds).padStart(2, '0')}`, hours: 0, minutes: 0, seconds, totalSeconds: seconds };
}

/** One of the files area's samples. */
export function officeFile(state: ServerState, id: string, originalName: string): Attachment {
  const stored = found(findFile(state, `webdav/files/${id}`), 'File');
  return { type: MESSAGE_TYPE.file, file: { file: describe(stored, originalName) } };
}

function framedPicture(
  state: ServerState,
  name: string,
  frame: { width: number; height: number },
  originalName: string,
): Attachment {
  const part = (fileName: string) => describe(storeMedia(state, fileName, 'image/jpeg'), originalName);
  const file = { ...part(`${name}.jpg`), frame };
  const thumb = { ...part(`${name}-thumb.jpg`), frame: thumbFrameOf(frame) };
  return { type: MESSAGE_TYPE.file, file: { file, thumb } };
}

export function picture(state: ServerState, name: keyof typeof PICTURES): Attachment {
  return framedPicture(state, name, PICTURES[name], `${name}.jpg`);
}

export function albumPicture(state: ServerState, index: number): Attachment {
  return framedPicture(state, `album-${index}`, found(ALBUM[index], 'Picture'), `IMG_${2040 + index * 7}.jpg`);
}

/** A page that was photographed from its top to its end. */
export function screenshot(state: ServerState, originalName: string): Attachment {
  const frame = { width: 720, height: 36_000 };
  const lines = Array.from(
    { length: 720 },
    (_, index) => `<text x="24" y="${index * 50 + 36}">Line ${index + 1}</text>`,
  );
  const page = `<svg xmlns="http://www.w3.org/2000/svg" width="${frame.width}" height="${frame.height}"
    font-family="sans-serif" font-size="28"><rect width="100%" height="100%" fill="#f4f6fa"/>${lines.join('')}</svg>`;
  const stored = storeFile(state, `webdav/files/${idOf('screenshot')}`, Buffer.from(page), 'image/svg+xml');
  const file = { ...describe(stored, originalName), frame };
  return { type: MESSAGE_TYPE.file, file: { file, thumb: { ...file, frame: thumbFrameOf(frame) } } };
}

export function movingPicture(state: ServerState, originalName: string): Attachment {
  const file = { ...describe(storeMedia(state, 'sailing.gif', 'image/gif'), originalName), frame: MOVING_PICTURE };
  return { type: MESSAGE_TYPE.file, file: { file, thumb: file } };
}

/** An ending of ".mp4" in its name picks the second clip. */
export function clip(state: ServerState, originalName: string, { hasPreview = true } = {}): Attachment {
  const { seconds, ...frame } = CLIP;
  const [name, format] = originalName.endsWith('.mp4') ? ['flight', 'mp4'] : ['clip', 'webm'];
  const file = describe(storeMedia(state, `${name}.${format}`, `video/${format}`), originalName);
  const videoPreviewUri = hasPreview ? storeMedia(state, `${name}-preview.jpg`, 'image/jpeg').name : null;
  return { type: MESSAGE_TYPE.file, file: { file, metaData: { ...playTime(seconds), frame, videoPreviewUri } } };
}

export function melody(state: ServerState, originalName: string, tune?: keyof typeof TUNES): Attachment {
  const file = describe(storeMedia(state, `${tune ?? 'melody'}.mp3`, 'audio/mpeg'), originalName);
  return { type: MESSAGE_TYPE.file, file: { file, metaData: playTime(tune ? TUNES[tune] : MELODY_SECONDS) } };
}

export function archive(state: ServerState, originalName: string): Attachment {
  const file = describe(storeMedia(state, 'stickers.zip', 'application/zip'), originalName);
  return { type: MESSAGE_TYPE.file, file: { file } };
}

/** Its path, like a contact's card, travels in the clear. */
export function sticker(state: ServerState, name: (typeof STICKERS)[number]): Attachment {
  return { type: MESSAGE_TYPE.sticker, message: storeMedia(state, `${name}.png`, 'image/png').path };
}

export function contact(givenName: string, familyName: string, phone: string, mail: string): Attachment {
  const names = [`N:${familyName};${givenName};;;`, `FN:${givenName} ${familyName}`];
  const lines = ['VERSION:3.0', ...names, `TEL;TYPE=CELL:${phone}`, `EMAIL;TYPE=WORK:${mail}`];
  return { type: MESSAGE_TYPE.contact, message: ['BEGIN:VCARD', ...lines, 'END:VCARD'].join('\r\n') };
}

export function place(lat: number, lng: number): Attachment {
  return { type: MESSAGE_TYPE.location, location: { lat, lng } };
}

/** The smallest file that a word processor takes for its own. */
export function textDocumentFile(state: ServerState, originalName: string, line: string): Attachment {
  const schemas = 'http://schemas.openxmlformats.org';
  const { mimeType } = KINDS.TEXT_DOCUMENT;
  const parts = {
    '[Content_Types].xml': `<Types xmlns="${schemas}/package/2006/content-types">
      <Default Extension="rels" ContentType="application/vnd.openxmlformats-package.relationships+xml"/>
      <Override PartName="/text.xml" ContentType="${mimeType}.main+xml"/></Types>`,
    '_rels/.rels': `<Relationships xmlns="${schemas}/package/2006/relationships"><Relationship Id="text"
      Type="${schemas}/officeDocument/2006/relationships/officeDocument" Target="text.xml"/></Relationships>`,
    'text.xml': `<document xmlns="${schemas}/wordprocessingml/2006/main"><body><p><r><t>${line}</t></r></p></body></document>`,
  };
  const bytes = zipSync(Object.fromEntries(Object.entries(parts).map(([name, xml]) => [name, Buffer.from(xml)])));
  const stored = storeFile(state, `webdav/files/${idOf(originalName)}`, bytes, mimeType);
  return { type: MESSAGE_TYPE.file, file: { file: describe(stored, originalName) } };
}

export function forwardedFrom(state: ServerState, login: string): Attachment {
  return { type: MESSAGE_TYPE.text, forwardFromUserId: idOf(login), forwardFromCreatedAt: state.now() - 3_600_000 };
}
