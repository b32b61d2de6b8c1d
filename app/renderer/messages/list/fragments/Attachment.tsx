/*
 * Gives an attachment type its icon and its translated name, joined in one Attachment object for
 * use in JSX. The texts are exported as well, so that other components can name a kind without
 * drawing it.
 */
import type { ComponentProps } from 'react';
import { Icon } from '../../../components/kit/icons';
import { createI18nModule } from '../../../core/i18n';
import { ATTACHMENT_TYPE } from '../../../records/messages';

/**
 * The select compares the type with the branch names, so these must equal the type strings
 * exactly: audio gives Audio, and an unlisted type gives Unknown through the other branch.
 */
export const attachmentTexts = createI18nModule({
  'attachment-message': {
    ru: `{type, select, audio {Аудиофайл} video {Видеофайл} image {Фотография} file {Файл} location {Точка на карте}
      stickers {Стикер} contact {Контакт} nerloDocument {Документ} link {Ссылка} other {Неизвестно}}`,
    en: `{type, select, audio {Audio} video {Video} image {Photo} file {File} location {Location}
      stickers {Sticker} contact {Contact} nerloDocument {Document} link {Link} other {Unknown}}`,
  },
});

/**
 * The key type is unknown so that null, undefined or an unlisted string can be looked up without a
 * cast; each of them finds nothing.
 */
const ICONS = new Map<unknown, typeof Icon.File>([
  [ATTACHMENT_TYPE.PHOTO, Icon.Photo],
  [ATTACHMENT_TYPE.VIDEO, Icon.Video],
  [ATTACHMENT_TYPE.FILE, Icon.File],
  [ATTACHMENT_TYPE.AUDIO, Icon.Audio],
  [ATTACHMENT_TYPE.STICKER, Icon.Sticker],
  [ATTACHMENT_TYPE.LOCATION, Icon.Location],
  [ATTACHMENT_TYPE.CONTACT, Icon.Contact],
  [ATTACHMENT_TYPE.NERLODOCUMENT, Icon.NerloDocument],
]);

interface KindProps {
  type: string | null | undefined;
}

function AttachmentIcon({ type, iconProps }: KindProps & { iconProps?: ComponentProps<typeof Icon.File> }) {
  // A type without an entry draws no icon, while the title still has a word for it.
  const KindIcon = ICONS.get(type);
  return KindIcon ? <KindIcon {...iconProps} /> : null;
}

function AttachmentTitle({ type }: KindProps) {
  return attachmentTexts().t('attachment-message', { type });
}

export const Attachment = { Icon: AttachmentIcon, Title: AttachmentTitle };
