/*
 * Times how long the markup for 100 chat rows of 12 icons takes, over 30 rounds, and reports the
 * first round and the median against a budget. Only strings are built; nothing is put on the page.
 */
import { type Figure, median } from '../../shared/Figure';
import { type IconContext, IconRegistry, iconList } from '.';

const ROWS = 100;
const ROUNDS = 30;
const BUDGET_MS = 2;

/** A chat row prints all its marks, and its styles show the ones that apply. */
const ROW_ICONS: readonly (readonly [name: string, namespace: string, context: IconContext])[] = [
  ['archive-avatar', 'userAvatar', { class: 'contact-icon__avatar' }],
  ['channel', 'chatDetails', { class: 'channel-icon js-channel-icon' }],
  ['group', 'chatDetails', { class: 'group-icon js-group-icon' }],
  ['group-call-type-conference', 'chatDetails', { class: 'group-conference-icon js-group-conference-icon' }],
  ['mute', 'chatDetails', {}],
  ['pin', 'chatDetails', {}],
  ['read-message', 'chatDetails', { class: 'svg-icon__read-msg--active' }],
  ['unread-message', 'chatDetails', {}],
  ['message-load', 'chatDetails', {}],
  ['message-failed', 'chatDetails', {}],
  ['mention-small', 'chatDetails', { class: 'contact-mention-notification__icon' }],
  ['photo', 'media', { class: 'svg-icon__image--unread' }],
];

export default async function measureChatRows(): Promise<Figure[]> {
  const registry = new IconRegistry(iconList);
  const times: number[] = [];
  let markup = '';
  for (let round = 0; round < ROUNDS; round++) {
    const start = performance.now();
    // Starts afresh, so that the check after the loop counts the icons of one round.
    markup = '';
    for (let row = 0; row < ROWS; row++) {
      for (const [name, namespace, context] of ROW_ICONS) markup += registry.get(name, namespace, context)?.string;
    }
    times.push(performance.now() - start);
    // Waits for a frame between rounds, outside the measured time.
    await new Promise(requestAnimationFrame);
  }
  // Splitting gives one piece more than there are icons: 1200 icons make 1201 pieces, so 1200 or
  // fewer means that one is missing.
  if (markup.split('<svg').length <= ROWS * ROW_ICONS.length) throw new Error('An icon of the chat row is missing');

  const name = `Icons of ${ROWS} chat rows`;
  return [
    { name: `${name}, first time`, value: times[0] ?? 0, unit: 'ms', against: BUDGET_MS },
    { name: `${name}, median`, value: median(times), unit: 'ms', against: BUDGET_MS },
  ];
}
