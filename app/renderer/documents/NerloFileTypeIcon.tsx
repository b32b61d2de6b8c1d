import clsx from 'clsx';
import { Icon } from '../components/kit/icons';
import { fileIconByMimeTypeStyles as styles, useGetMimeCategory } from '../components/kit/resources';

/** A document's sheet, in the colour of its category. */
export function NerloFileTypeIcon({ mimeType, className }: { mimeType?: string; className?: string }) {
  const category = useGetMimeCategory(mimeType);
  return <Icon.NerloDocumentExtension className={clsx(styles.fileIconByMimeType, styles[category], className)} />;
}
