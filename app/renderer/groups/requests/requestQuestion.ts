/*
 * Builds the question put to the user about accepting or rejecting access requests. Both exported
 * functions choose the words, and `ask` joins them with spaces after the verdict's phrase and adds
 * the question mark.
 */
import { localizationManager } from '../../core/i18n';

export type Verdict = 'accept' | 'reject';

interface NamedRequest {
  _id: string;
  name?: string;
}

const NAMES_SHOWN = 3;

const requests = (count: number) => localizationManager.getPluralisation('access-requests-plural-declination', count);

function ask(verdict: Verdict, ...parts: (string | number)[]): string {
  return `${[localizationManager.get(`access-request-you-sure-${verdict}`), ...parts].join(' ')}?`;
}

export function questionByNames(verdict: Verdict, chosen: readonly NamedRequest[]): string {
  // Five chosen give three names and `others` = 2; with three or fewer `more` is empty, so nothing
  // follows the names.
  const named = chosen.slice(0, NAMES_SHOWN);
  const others = chosen.length - named.length;
  const more = others > 0 ? [localizationManager.getPluralisationAndFormatting('n-users-more', others, others)] : [];
  return ask(verdict, requests(named.length), named.map(({ name }) => name).join(', '), ...more);
}

export function questionByCount(verdict: Verdict, chosenCount: number, count: number): string {
  return ask(verdict, chosenCount, requests(chosenCount), localizationManager.get('of'), count);
}
