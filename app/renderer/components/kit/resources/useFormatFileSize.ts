import { formatFileSize } from '../../../core/helpers';

/** The same text as the views show for this size. */
export const useFormatFileSize = (sizeBytes: number): string => formatFileSize(sizeBytes);
