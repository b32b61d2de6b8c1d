/*
 * Drives a DeviceKeeper against a fake device and records its calls and state changes in order.
 * Two gates stand for the slow steps, finding the choice and acquiring the device, so a test
 * decides when they answer or fail. It sets a wish in `order`, tells the keeper, opens the gates
 * the keeper has come to, and compares `events` with the exact sequence expected.
 */
import { expect, test } from 'vitest';
import { DeviceKeeper } from './DeviceKeeper';

type Outcome = Error | undefined;

/** A step that waits until it is let through, or fails. */
function gate() {
  const waiting: ((outcome: Outcome) => void)[] = [];
  return {
    pass: () => new Promise<void>((resolve, reject) => waiting.push((error) => (error ? reject(error) : resolve()))),
    async open(outcome?: Outcome) {
      await expect.poll(() => waiting.length).toBeGreaterThan(0);
      // Takes all waiters out before settling them, so a step that arrives later needs an `open`
      // of its own.
      for (const settle of waiting.splice(0)) settle(outcome);
      // A timer fires only after the pending promise callbacks have run, so the keeper has gone on
      // as far as it can when this returns.
      await new Promise((settled) => setTimeout(settled));
    },
  };
}

/** Device and device list answer when the test says so. `events` holds all that happens to the device. */
function keep({ isWanted = true, chosen = 'built-in' as string | undefined } = {}) {
  const events: string[] = [];
  const order = { isWanted, chosen };
  const [list, opening] = [gate(), gate()];
  const device = {
    acquire: () => {
      events.push('acquire');
      return opening.pass();
    },
    release: () => void events.push('release'),
  };
  const keeper = new DeviceKeeper({
    isWanted: () => order.isWanted,
    async findChoice() {
      await list.pass();
      const { chosen: key } = order;
      const setUp = () => {
        events.push(`set up ${key}`);
        return device;
      };
      return key === undefined ? undefined : { key, setUp };
    },
    onChange: (use) => events.push(use),
    // Withdraws the wish, so a lost device is given up here, too, instead of being awaited.
    onFailure: ({ name }: Error) => {
      events.push(name);
      order.isWanted = false;
    },
  });
  return {
    events,
    keeper,
    order,
    list,
    opening,
    wish(wanted: boolean) {
      order.isWanted = wanted;
      keeper.update();
    },
    async open() {
      keeper.update();
      await list.open();
      await opening.open();
      expect(keeper.use).toBe('on');
      events.length = 0;
    },
  };
}

test.each<[string, (kept: ReturnType<typeof keep>) => unknown, string[], ('list' | 'opening')[]]>([
  ['its list is awaited', ({ keeper }) => keeper.update(), ['off'], ['list']],
  [
    'it is being opened',
    ({ keeper, list }) => {
      keeper.update();
      return list.open();
    },
    ['release', 'off'],
    ['opening'],
  ],
  ['it is open', ({ open }) => open(), ['release', 'off'], []],
  [
    'it is open, and another has been chosen',
    async ({ keeper, order, open }) => {
      await open();
      order.chosen = 'headset';
      keeper.updateChoice();
    },
    ['release', 'off'],
    ['list'],
  ],
])('switched off while %s, a device is off at once, and stays off', async (_stage, prepare, expected, late) => {
  const kept = keep();
  await prepare(kept);
  kept.events.length = 0;
  kept.wish(false);
  expect(kept.events).toEqual(expected);
  // The late answer still arrives, but `close` has cleared `steps`, so the interrupted `open` ends
  // without an event.
  for (const step of late) await kept[step].open();
  expect(kept.events).toEqual(expected);
});

test('of several clicks the last one counts, also while the devices are listed', async () => {
  const { keeper, events, list, opening, wish } = keep();
  // Each switch-off while opening drops the lookup, so three lookups wait at the gate. `list.open`
  // lets all three through, but only the last still holds the current `steps`, hence the single
  // set-up.
  for (const wanted of [true, false, true, false, true]) wish(wanted);
  await list.open();
  await opening.open();
  expect(events).toEqual(['opening', 'off', 'opening', 'off', 'opening', 'set up built-in', 'acquire', 'on']);
  wish(false);
  wish(true);
  // What is known of the devices needs no second look.
  await opening.open();
  expect(keeper.use).toBe('on');
});

test('another choice changes a device in use; the same one, or a list that fails, leaves it alone', async () => {
  const { keeper, events, order, list, opening, open } = keep();
  await open();
  // With `undefined` the same key comes back; with the error `lookUp` finds nothing, which is
  // tolerated because a device is held. Neither reaches `setUp`.
  for (const outcome of [undefined, new Error('The list is not to be had')]) {
    keeper.updateChoice();
    await list.open(outcome);
  }
  expect(events).toEqual([]);

  order.chosen = 'headset';
  keeper.updateChoice();
  await list.open();
  await opening.open();
  expect(events).toEqual(['release', 'opening', 'set up headset', 'acquire', 'on']);
});

test.each([
  ['falls back to one that is left', 'built-in', ['off', 'opening', 'set up built-in', 'acquire', 'on']],
  ['is off where none is left', undefined, ['off', 'opening', 'NotFoundError', 'off']],
])('an unplugged device %s', async (_, chosen, expected) => {
  const { keeper, events, order, list, opening, open } = keep({ chosen: 'headset' });
  await open();
  order.chosen = chosen;
  // `handleLoss` forgets the device first, so no `release` is expected for it.
  keeper.handleLoss();
  await list.open();
  // Without a device `acquire` is not called, and waiting at its gate would fail the test.
  if (chosen) await opening.open();
  expect(events).toEqual(expected);
});

test('a device that cannot be had is given up, and looked up anew by the next wish', async () => {
  const { events, keeper, order, list, opening, wish } = keep();
  keeper.update();
  await list.open();
  await opening.open(new DOMException('It is in use elsewhere', 'NotReadableError'));
  expect(events).toEqual(['opening', 'set up built-in', 'acquire', 'NotReadableError', 'release', 'off']);

  events.length = 0;
  order.chosen = 'headset';
  wish(true);
  await list.open();
  await opening.open();
  // `giveUp` dropped the choice but kept the device, so the new key releases the old one once more
  // before the set-up.
  expect(events).toEqual(['opening', 'release', 'set up headset', 'acquire', 'on']);
});
