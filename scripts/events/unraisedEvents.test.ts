/*
 * Feeds small source texts to the search for events that are declared but not raised. One table
 * holds uses that merely hear a name, which must yield exactly one message; the other holds uses
 * that raise it or might, which must yield none.
 */
import { expect, test } from 'vitest';
import { unraisedEvents } from './unraisedEvents';

/**
 * The name stands on the third line of this text, hence the `:3` in the expected messages.
 */
const declaring = (name: string) => ({
  path: 'app/renderer/chats/events.ts',
  text: `declare module '../core/bus' {\n  interface BusEvents {\n    [APP_EVENTS.${name}]: [];\n  }\n}\n`,
});
const faultsOf = (text: string) => unraisedEvents([declaring('CHAT_LEFT'), { path: 'app/renderer/chats/a.ts', text }]);

test.each([
  '',
  'this.listenTo(eventBus, APP_EVENTS.CHAT_LEFT, this.close)',
  "this.listenTo(\n  channel('app-channel'),\n  APP_EVENTS.CHAT_LEFT,\n  this.close)",
  'this.listenTo(eventBus, { [APP_EVENTS.CHAT_LEFT]: this.close })',
  'route(eventBus, { [APP_EVENTS.CHAT_LEFT](chat) {} })',
  // biome-ignore lint/suspicious/noTemplateCurlyInString: source text
  'eventBus.once(`${APP_EVENTS.CHAT_LEFT} ${APP_EVENTS.CHAT_GONE}`, close)',
  'eventBus.off(APP_EVENTS.CHAT_LEFT, close)',
  'channel("app-channel").request<Model>(APP_EVENTS.CHAT_LEFT)',
  'type Name = typeof APP_EVENTS.CHAT_LEFT;',
])('names an event of which the product only hears: %j', (text) => {
  expect(faultsOf(text)).toEqual([expect.stringMatching(/^app\/renderer\/chats\/events\.ts:3 declares CHAT_LEFT/)]);
});

// What counts is the text just before a name: in the second case CHAT_LEFT follows `trigger(`, so
// the `on(` around it does not make it heard.
test.each([
  'eventBus.trigger(APP_EVENTS.CHAT_LEFT)',
  'eventBus.on(APP_EVENTS.CHAT_GONE, () => eventBus.trigger(APP_EVENTS.CHAT_LEFT))',
  'export const PASSED_ON = { chat_left: APP_EVENTS.CHAT_LEFT }',
  'eventBus.trigger(isGone ? APP_EVENTS.CHAT_GONE : APP_EVENTS.CHAT_LEFT)',
  'announce(APP_EVENTS.CHAT_LEFT, chat)',
])('takes for raised what may be: %j', (text) => {
  expect(faultsOf(text)).toEqual([]);
});

test('a declaration beside the code that only hears is found, too', () => {
  const { text } = declaring('CHAT_LEFT');
  const hears = { path: 'app/renderer/chats/leave.ts', text: `${text}\neventBus.on(APP_EVENTS.CHAT_LEFT, close);` };
  expect(unraisedEvents([hears])).toEqual([expect.stringMatching(/^app\/renderer\/chats\/leave\.ts:3 declares/)]);
});
