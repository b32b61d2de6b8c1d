import clsx from 'clsx';
import { PDF_MIME_TYPE, PRESENTATION_MIME_TYPES, TABLE_MIME_TYPES, TEXT_MIME_TYPES } from '../../../core/consts';
import { Icon } from '../icons';
import fileIconByMimeTypeStyles from './fileIconByMimeType.module.css';

export { fileIconByMimeTypeStyles };

export enum FILE_EXTENSION_TYPE {
  TEXT = 'text',
  TABLE = 'table',
  PRESENTATION = 'presentation',
  PDF = 'pdf',
  OTHER = 'other',
}

const CATEGORIES = [
  [PDF_MIME_TYPE, FILE_EXTENSION_TYPE.PDF],
  [TEXT_MIME_TYPES, FILE_EXTENSION_TYPE.TEXT],
  [TABLE_MIME_TYPES, FILE_EXTENSION_TYPE.TABLE],
  [PRESENTATION_MIME_TYPES, FILE_EXTENSION_TYPE.PRESENTATION],
] as const;

export function useGetMimeCategory(mimeType = ''): FILE_EXTENSION_TYPE {
  return CATEGORIES.find(([pattern]) => pattern.test(mimeType))?.[1] ?? FILE_EXTENSION_TYPE.OTHER;
}

/** At most four characters fit on the sheet: a longer extension keeps its first two and its last two. */
export function useGetFileExtension(fileName?: string): string {
  const extension = fileName?.match(/\.([^.]*)$/)?.[1] ?? '';
  return extension.length > 3 ? extension.slice(0, 2) + extension.slice(-2) : extension;
}

export function FileTypeIcon({
  mimeType,
  fileName,
  className,
}: {
  mimeType?: string;
  fileName?: string;
  className?: string;
}) {
  const category = useGetMimeCategory(mimeType);
  const label = useGetFileExtension(fileName);
  const styles = fileIconByMimeTypeStyles;
  return (
    <Icon.FileExtension
      className={clsx(styles.fileIconByMimeType, styles[category], className)}
      fileExtensions={label}
    />
  );
}
