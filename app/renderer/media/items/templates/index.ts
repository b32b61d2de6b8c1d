/*
 * Picks the precompiled Handlebars template that draws a media item. Importing the module also
 * registers the shared partials and loads the item styles, so both are in place before a caller
 * gets a template. The lookup goes from the media type to a template name and from there to the
 * template, with separate maps for ordinary and quoted items.
 */
import Handlebars from 'handlebars/runtime';
import type { CompiledTemplate } from '../../../components/view';
import { MEDIA_TEMPLATE_MAP, MEDIA_TEMPLATE_MAP_REPLIED } from '../../../core/consts';
import mediaAudioItemTemplate from './audio.hbs';
import mediaDocumentItemTemplate from './document.hbs';
import mediaFacts from './facts.hbs';
import mediaFileItemTemplate from './file.hbs';
import mediaFileImageItemTemplate from './fileImage.hbs';
import mediaFileVideoItemTemplate from './fileVideo.hbs';
import mediaLinkItemTemplate from './link.hbs';
import mediaLinksTemplate from './links.hbs';
import mediaName from './name.hbs';
import messageNotSupportedTemplate from './notSupported.hbs';
import mediaPhotoItemTemplate from './photo.hbs';
import repliedAudioMediaTemplate from './repliedAudio.hbs';
import repliedFileMediaTemplate from './repliedFile.hbs';
import repliedPhotoMediaTemplate from './repliedPhoto.hbs';
import repliedVideoMediaTemplate from './repliedVideo.hbs';
import mediaSending from './sending.hbs';
import mediaVideoItemTemplate from './video.hbs';
import mediaVideoNoMetadataItemTemplate from './videoNoMetadata.hbs';
import './frames.css';
import './rows.css';
import './clips.css';
import './quotes.css';

// Handlebars resolves partials by name at render time and throws when one is missing, so this runs
// while the module loads.
Handlebars.registerPartial({ mediaFacts, mediaName, mediaSending });

/**
 * The keys must match the names that the two media type maps hold.
 */
const templates = {
  mediaAudioItemTemplate,
  mediaDocumentItemTemplate,
  mediaFileImageItemTemplate,
  mediaFileItemTemplate,
  mediaFileVideoItemTemplate,
  mediaLinkItemTemplate,
  mediaPhotoItemTemplate,
  mediaVideoItemTemplate,
  mediaVideoNoMetadataItemTemplate,
  repliedAudioMediaTemplate,
  repliedFileMediaTemplate,
  repliedPhotoMediaTemplate,
  repliedVideoMediaTemplate,
};

/** A kind without a template of its own cannot be shown. */
export function templateOfItem(mediaType: number, isReplied = false): CompiledTemplate {
  const names: Partial<Record<number, keyof typeof templates>> = isReplied
    ? MEDIA_TEMPLATE_MAP_REPLIED
    : MEDIA_TEMPLATE_MAP;
  // A type that the chosen map lacks gives undefined here, and the not-supported template takes
  // over, for quoted items too.
  const name = names[mediaType];
  return name ? templates[name] : messageNotSupportedTemplate;
}

export { mediaLinksTemplate, messageNotSupportedTemplate, repliedFileMediaTemplate };
