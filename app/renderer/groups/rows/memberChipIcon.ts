import type { IconRecord } from '../../../ui/icon';
import { checkStatusAdmin, checkStatusSpeaker } from '../../core/helpers';
import { type PersonModel, USER_TYPE } from '../../records/users';

/** What stands for a picked person's role on the chip: a telephone, a crown or a speaker. */
export function memberChipIcon({ attributes: { type, status } }: PersonModel, showsSpeakers = true): IconRecord | null {
  const role = (iconType: string, iconClass?: string) => ({ iconType, iconNamespace: 'memberRole', iconClass });
  if (type === USER_TYPE.PHONE) return role('phone');
  if (checkStatusAdmin(status)) return role('admin-indicator', 'svg-icon__admin--active');
  return showsSpeakers && checkStatusSpeaker(status) ? role('speaker-indicator', 'svg-icon__speaker--active') : null;
}
