import { isDevelopmentOnly } from './borderFault';

const OWNER = 'app/renderer/components/focus/';
/** A window and a worker's page come to the front by the same word. */
const MOVE = /(?<!\b(?:window|page))\.focus\(|\.trigger\('focus'\)/;
const ADVICE = `moves the keyboard past its owner. Call takeFocus of ${OWNER}: it stays away while the user writes elsewhere.`;

/** One line for each place of a page that takes the keyboard without asking whether it may. */
export function focusFaults(file: string, source: string): string[] {
  if (!file.startsWith('app/renderer/') || file.startsWith(OWNER) || isDevelopmentOnly(file)) return [];
  return source.split('\n').flatMap((text, index) => (MOVE.test(text) ? [`${file}:${index + 1} ${ADVICE}`] : []));
}
