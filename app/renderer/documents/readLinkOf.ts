import { NERLODOCUMENT_ACCESS_TYPES } from '../core/consts';
import type { MessageDocument } from '../records/messages';

/** The link through which anybody may read the document. */
export function readLinkOf({ links }: MessageDocument): { id: string } | undefined {
  return links?.find(({ accessType }) => accessType === NERLODOCUMENT_ACCESS_TYPES.READ);
}
