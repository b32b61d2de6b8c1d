import { appStateManager } from '../../core/app-state';

export interface Workplace {
  position?: string | null;
  /** The department. */
  companyName?: string | null;
}

/** Position and department, which tell people of one name apart. Every list to pick people from has them beside the name. */
export function workplaceOf({ position, companyName }: Workplace): string {
  const isDepartment = !appStateManager.getSingleOrgInfo()?.enabled;
  return [position, isDepartment && companyName].filter(Boolean).join(', ');
}
