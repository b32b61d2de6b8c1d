import type { ReactElement } from 'react';
import { Icon } from '../../components/kit/icons';
import { checkStatusAdmin, checkStatusSpeaker } from '../../core/helpers';

const ICON_SIZE = 20;

/** An administrator who is also a speaker wears the crown. */
export function useRoleIconByStatus(status?: number | null): ReactElement | undefined {
  if (checkStatusAdmin(status)) return <Icon.Crown size={ICON_SIZE} />;
  return checkStatusSpeaker(status) ? <Icon.Speaker size={ICON_SIZE} /> : undefined;
}
