/*
 * Builds a preview card as an HTML string, after passing its texts through `honestPageText`
 * together with the page's address.
 */
import { METADATA_MEDIA_TYPES } from '../core/consts';
import { honestPageText, type PagePreview } from '../core/helpers';
import template from './linkCard.hbs';
import './linkPreviews.css';

/** The card for the history, whose rows are templates. `MessageFragmentMetaData` looks the same. */
export function linkCardTemplate(preview: PagePreview): string {
  const { type, image, previewUrl } = preview;
  const [title, description, siteName] = [preview.title, preview.description, preview.siteName].map((text) =>
    honestPageText(text, previewUrl),
  );
  // A site name alone makes no card.
  if (!image && !title && !description) return '';
  // Without an image, a preview of type photo is not drawn as one.
  const isPhoto = type === METADATA_MEDIA_TYPES.PHOTO && Boolean(image);
  return template({ ...preview, title, description, siteName, isPhoto, isVideo: type === METADATA_MEDIA_TYPES.VIDEO });
}
