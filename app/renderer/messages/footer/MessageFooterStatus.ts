import { formatFullDate } from '../../core/helpers';
import { MESSAGE_DIRECTION, MESSAGE_TYPE, type MessageModel } from '../../records/messages';
import template from './footerStatus.hbs';
import { statusLabels } from './statusLabels';

interface StatusProps {
  messageModel: MessageModel;
  /** It lies over a picture. */
  isAbsoluteStatus: boolean;
}

/** The markup of pin, "changed", time and the one mark that tells how far an own message has come. */
export function MessageFooterStatus({ messageModel: { attributes }, isAbsoluteStatus }: StatusProps): string {
  const { isFailed, isSending, isFileUploading, seenByCount, created } = attributes;
  const isOnItsWay = !isFailed && (isSending || isFileUploading);
  const hasArrived = attributes.direction === MESSAGE_DIRECTION.OUTGOING && !isFailed && !isOnItsWay;
  return template({
    labels: statusLabels(),
    isWrapped: isAbsoluteStatus || attributes.type === MESSAGE_TYPE.STICKER,
    isPinned: attributes.pinnedForAll || attributes.pinnedForSelf,
    isEdited: attributes.lastUpdated,
    time: created ? formatFullDate(created, 'LT') : '',
    isRead: hasArrived && seenByCount,
    isSent: hasArrived && !seenByCount,
    isOnItsWay,
    isFailed,
  });
}
