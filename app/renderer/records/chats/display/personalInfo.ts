/*
 * Lists the rows of a user's profile in the order they are shown: name, login, workplace, manager,
 * custom attributes, phones. Labels are translated at each call, and the workplace depends on a
 * setting of the whole app.
 */
import { appStateManager } from '../../../core/app-state';
import { localizationManager } from '../../../core/i18n';
import type { ChatUser } from '../record/attributes';

export interface ProfileRow {
  title: string;
  description?: string;
  class: string;
  /** The manager's user id. */
  id?: string | null;
}

export interface PersonalInfo {
  list?: ProfileRow[];
  showDetailed?: boolean;
  description?: string;
}

const row = (key: string, description?: string): ProfileRow => ({
  title: localizationManager.get(key),
  description,
  class: key,
});

function workplaceRows({ organization, companyName }: ChatUser): ProfileRow[] {
  if (appStateManager.getSingleOrgInfo()?.enabled) return [];
  // Rows without a value are dropped here, while name and login stay even when empty.
  return [row('organization', organization?.name), row('department', companyName)].filter((each) => each.description);
}

export function personalInfo(detail: ChatUser | undefined): PersonalInfo {
  // Until the details are there the result has no list, which differs from a short one.
  if (!detail) return {};
  const { name, userid, manager, attributes, sip, description } = detail;
  const list = [
    row('name', name),
    row('login', String(userid ?? '')),
    ...workplaceRows(detail),
    ...(manager?.name ? [{ ...row('manager', manager.name), id: manager._id ?? null }] : []),
    ...(attributes ?? []).map((each) => ({
      title: each?.name ?? '',
      description: each?.value ?? '',
      class: each?.code ?? '',
    })),
    ...(sip ?? []).map((phone, index) => ({
      title: `${localizationManager.get('phone-number')} ${index + 1}`,
      description: phone?.shortPhone ?? undefined,
      class: 'sip-phone',
    })),
  ];
  // Name and login are always in the list, so more than 2 means that there is something further to
  // show.
  return { list, showDetailed: list.length > 2, ...(description && { description }) };
}
