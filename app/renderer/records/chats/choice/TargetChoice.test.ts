/*
 * Drives the one shared `targetChoice` through channel events and its own methods, and checks
 * which chats it targets and how it ends. `told` gathers the outcomes and the agreed channel names
 * in one list, so the tests can check their order as well. The choice outlives a single test, so
 * its listeners are taken off after each.
 */
import Backbone from 'backbone';
import { beforeEach, expect, onTestFinished, test } from 'vitest';
import { APP_EVENTS, channel } from '../../../core/bus';
import { stageEachTest } from '../../../testing';
import { MessageModel } from '../../messages';
import { groupEntry, incoming, messageId, onBus, privateEntry } from '../chats.fixture';
import { ChatModel } from '../record/ChatModel';
import { targetChoice } from './TargetChoice';

stageEachTest();
const chats = channel('chats-channel');
/**
 * A new record at each call, so two calls give the same room but different objects.
 */
const ben = () => new ChatModel(privateEntry('ben'));
const team = () => new ChatModel(groupEntry('team'));
const targets = () => targetChoice.targets.map((chat) => chat.get('chatId'));
/**
 * Six names, from MESSAGE_FORWARD_REQUEST to CONTACT_SHARE_CANCEL. The cast to one of them lets
 * `chats.on` accept a name that is put together.
 */
const agreedNames = ['MESSAGE_FORWARD', 'CONTACT_SHARE'].flatMap((kind) =>
  ['REQUEST', 'FINISH', 'CANCEL'].map((end) => `${kind}_${end}` as 'MESSAGE_FORWARD_REQUEST'),
);

let told: string[];

const start = {
  forward: () =>
    chats.trigger(
      APP_EVENTS.MESSAGE_FORWARD_START,
      new Backbone.Collection([1, 2].map((second) => new MessageModel(incoming('3-team', second)))),
    ),
  share: () => chats.trigger(APP_EVENTS.CONTACT_SHARE_START, ben()),
};

beforeEach(() => {
  told = [];
  targetChoice.events.on('end', (outcome) => told.push(outcome));
  for (const name of agreedNames) chats.on(APP_EVENTS[name], () => told.push(name));
  onTestFinished(() => void targetChoice.events.off());
});

test.each(['forward', 'share'] as const)(
  'a %s has no target but the ticked chats, by room and not by record',
  (kind) => {
    start[kind]();
    // Several chats are not being ticked yet, so this does nothing.
    targetChoice.toggle(ben());
    expect(targets()).toEqual([]);

    targetChoice.switchSeveral(true);
    // The read-only chat is refused at the tick, because it cannot be written into.
    for (const chat of [ben(), team(), new ChatModel(groupEntry('news', { isReadOnly: 1 }))]) targetChoice.toggle(chat);
    expect([targets(), targetChoice.isTicked(ben())]).toEqual([['ben', 'team'], true]);
    targetChoice.toggle(ben());
    expect(targets()).toEqual(['team']);
    onBus('DELETE_ROOM', { roomID: '3-team' });
    expect(targets()).toEqual([]);

    // This tick must not survive the cancel into the next choice.
    targetChoice.toggle(ben());
    targetChoice.cancel();
    start[kind]();
    expect([targetChoice.hasPanelSelected, targets()]).toEqual([false, []]);
  },
);

// Each row has a name, the kind to start, the way to end it and what must be heard, in order. An
// empty list means that the choice goes on.
test.each<[string, keyof typeof start, () => unknown, string[]]>([
  [
    'a hand-over',
    'forward',
    () => targetChoice.handOver(),
    ['MESSAGE_FORWARD_REQUEST', 'handedOver', 'MESSAGE_FORWARD_FINISH'],
  ],
  ['a refusal', 'forward', () => targetChoice.refuse(), ['refused', 'MESSAGE_FORWARD_FINISH']],
  ['a cancel', 'share', () => targetChoice.cancel(), ['cancelled', 'CONTACT_SHARE_CANCEL']],
  [
    "somebody's cancel event",
    'share',
    () => chats.trigger(APP_EVENTS.CONTACT_SHARE_CANCEL),
    ['cancelled', 'CONTACT_SHARE_CANCEL'],
  ],
  ["the other kind's cancel event", 'share', () => chats.trigger(APP_EVENTS.MESSAGE_FORWARD_CANCEL), []],
])('%s is told apart, and once by the agreed name', (_name, kind, end, expected) => {
  start[kind]();
  end();
  // The last row raises this name itself, so it is no sign of an end there.
  expect(told.filter((name) => name !== 'MESSAGE_FORWARD_CANCEL')).toEqual(expected);
  expect(targetChoice.isOn).toBe(expected.length === 0);
});

test('a ticked chat whose listed record goes is no longer counted', () => {
  start.forward();
  targetChoice.switchSeveral(true);
  const chat = team();
  targetChoice.toggle(chat);
  const counts: number[] = [];
  targetChoice.events.on('change', () => counts.push(targets().length));
  // A Backbone collection drops a model that fires "destroy", and its "update" then leads to the
  // one "change".
  chat.trigger('destroy', chat);
  expect(counts).toEqual([0]);
});

test('a message that is deleted meanwhile stays behind, and the last one ends the forward', () => {
  start.forward();
  onBus('DELETE_MESSAGE', { _id: messageId(1) });
  expect(targetChoice.forwardMessages.map(({ id }) => id)).toEqual([messageId(2)]);
  // With no message left the forward cancels itself, which also tells the channel.
  onBus('DELETE_MESSAGE', { _id: messageId(2) });
  expect([targetChoice.isOn, told]).toEqual([false, ['cancelled', 'MESSAGE_FORWARD_CANCEL']]);
});
