/*
 * Gallery page that draws media items in the states a chat can put them in: sent, uploading,
 * failed, quoted, local and not showable. Fixture records are built first, then `items` turns a
 * list of them into a function that fills a given element. Each record becomes a message model and
 * a rendered view.
 */
import type { GalleryPage } from '../../ui/GalleryPage';
import { CHAT_MEDIA_TYPES } from '../core/consts';
import { MessageModel } from '../records/messages';
import { DOCUMENT, messageAt, withFile } from '../records/messages/messages.fixture';
import { type MediaMessageOptions, MediaMessageView } from '.';

const HILLS = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 24 15"><path d="M0 0h24v15H0z" fill="#8fb9de"/>
  <circle cx="17" cy="4" r="2" fill="#fff3d1"/><path d="m0 15V10l6-5 7 7 4-3 7 4v2z" fill="#35507c"/></svg>`;
/**
 * An object URL serves the drawing from memory, so the previews need no file server.
 */
const PICTURE = URL.createObjectURL(new Blob([HILLS], { type: 'image/svg+xml' }));
/**
 * The same proportions as the drawing's view box: 200 / 125 and 24 / 15 are both 1.6.
 */
const frame = { width: 200, height: 125 };
const LONG_NAME = 'Minutes of the meeting about the minutes of the last meeting, final (2).docx';
const UNSENT = { _id: '_ 1', isFileUploading: true };

const photo = (name = PICTURE) => withFile('image/png', { thumb: { name, frame } }, { originalName: 'Hills.png' });
/**
 * Passing null gives a video without a preview, while leaving the argument out gives the hills.
 */
const video = (videoPreviewUri: string | null = PICTURE) =>
  withFile('video/mp4', { metaData: { videoPreviewUri, frame, totalSeconds: 75 } }, { originalName: 'Hills.mp4' });
const audio = withFile('audio/mpeg', { metaData: { totalSeconds: 187 } }, { originalName: 'Slow waltz.mp3' });
const file = (originalName: string, mimeType?: string) => withFile(mimeType, {}, { originalName });
const everyKind = [photo(), video(), audio, file('Report.pdf', 'application/pdf')];

/**
 * Later spreads win: `fields` override the record, and a `mediaType` in `options` replaces the one
 * the model worked out. That is how a plain video record is drawn as a video without metadata.
 */
function items(records: object[], fields: object = {}, options: MediaMessageOptions = {}) {
  return (place: HTMLElement) => {
    place.style.cssText = 'display: flex; flex-wrap: wrap; gap: 16px; align-items: flex-start';
    for (const record of records) {
      const model = new MessageModel(messageAt(1, { ...record, ...fields }));
      const { messageMediaType: mediaType } = model.toJSON();
      place.append(new MediaMessageView({ model, mediaType, ...options }).render().el);
    }
  };
}

export default {
  states: {
    sent: items(everyKind),
    files: items([
      file(LONG_NAME, 'application/msword'),
      file('Scan.PNG'),
      video(null),
      file('README'),
      { type: 7, nerloDocument: DOCUMENT },
    ]),
    'video without facts': items([video(null)], {}, { mediaType: CHAT_MEDIA_TYPES.VIDEO_NOT_METADATA }),
    uploading: items(everyKind, { ...UNSENT, fileUploadProgress: 64 }),
    failed: items(everyKind, { ...UNSENT, isFailed: true }),
    quoted: items(everyKind, {}, { isReplied: true }),
    'in the composer': items([photo(), video(), file('Report.pdf', 'application/pdf')], UNSENT, { isLocal: true }),
    'cannot be shown': items([photo('gone'), video('gone'), { type: 2 }, { type: 99 }]),
  },
} satisfies GalleryPage;
