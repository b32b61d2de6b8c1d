/*
 * Builds the explanatory lines of a search hit from records whose shape nobody has checked.
 * `getOverlapBlock` lists the possible reasons in order of precedence, takes the first whose value
 * holds the searched text and shortens it to fit. `lastSeenLine` leaves the choice of the presence
 * line to `presenceLine` and supplies the wording for search results.
 */
import _ from 'underscore';
import { asRecord } from '../../connection/session';
import { appStateManager } from '../../core/app-state';
import { SHORT_LINE, splitAtHit, stripText } from '../../core/helpers';
import { createI18nModule } from '../../core/i18n';
import { type ChatUser, searchResultItemTranslations } from '../../records/chats';
import { presenceLine } from '../rows/presenceLine';

const hitTexts = createI18nModule(searchResultItemTranslations);

interface Overlap {
  label?: string;
  value: string;
}

interface Hit {
  title?: string;
  isPrivate: boolean;
  /** The user's or the room's, unchecked. */
  fields: Record<string, unknown>;
  /** A found group's, unchecked. */
  memberNames?: unknown;
}

/**
 * Anything but an array counts as an empty list, so a malformed field adds no reason instead of
 * throwing.
 */
const entriesOf = (list: unknown) => (Array.isArray(list) ? list.map(asRecord) : []);

/** Why the hit was found, unless its name already shows it. */
export function getOverlapBlock(
  { title, isPrivate, fields, memberNames }: Hit,
  searchStr: string,
): Overlap | undefined {
  // Numbers are compared as text, so a phone stored as 900 can be found by "900", and a missing
  // value counts as empty text.
  const says = (value: unknown) => Boolean(splitAtHit(String(value ?? ''), searchStr));
  if (says(title)) return undefined;

  const { t } = hitTexts();
  // In a short line only the first are seen.
  const names = Array.isArray(memberNames) ? _.sortBy(memberNames, (name) => !says(name)) : [];
  const reason = (label: unknown, value: unknown) => ({ label: String(label ?? ''), value: String(value ?? '') });
  // The order is the precedence: a hit with the text in both the login and the position is
  // explained by the login.
  const found = [
    ...entriesOf(fields.sip).map(({ shortPhone }) => reason(t('phone-number-search-item'), shortPhone)),
    reason(t('login-search-item'), fields.userid),
    reason(t(isPrivate ? 'personal-info-search-item' : 'description-search-item'), fields.description),
    reason('', names.join(', ')),
    ...(appStateManager.getSingleOrgInfo()?.enabled ? [] : [reason(t('department-search-item'), fields.companyName)]),
    reason(t('position-search-item'), fields.position),
    ...entriesOf(fields.attributes).map(({ name, value }) => reason(name, value)),
  ].find(({ value }) => says(value));
  // Label and value share one line, so the label's length is taken off the limit: "Login" leaves
  // the value `SHORT_LINE` less 5 characters.
  return found && { ...found, value: stripText(found.value, searchStr, SHORT_LINE - found.label.length) };
}

export const lastSeenLine = (user: ChatUser): string =>
  presenceLine(user, (line, values) => hitTexts().t(`${line}-search-item`, values));
