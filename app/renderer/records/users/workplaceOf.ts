import { loginUserManager } from '../../connection/session';
import { appStateManager } from '../../core/app-state';
import { localizationManager } from '../../core/i18n';
import { USER_TYPE } from './enumerations';

export interface Workplace {
  type?: number;
  position?: string | null;
  /** The department. */
  companyName?: string | null;
}

/**
 * Position and department, which tell people of one name apart. Every list to pick people from has them beside the name.
 * A guest has neither, and has chosen the name. Other guests read that below it.
 */
export function workplaceOf({ type, position, companyName }: Workplace): string {
  if (type === USER_TYPE.EXTERNAL)
    return loginUserManager.getUserType() === USER_TYPE.EXTERNAL ? '' : localizationManager.get('user-external');
  const isDepartment = !appStateManager.getSingleOrgInfo()?.enabled;
  return [position, isDepartment && companyName].filter(Boolean).join(', ');
}
