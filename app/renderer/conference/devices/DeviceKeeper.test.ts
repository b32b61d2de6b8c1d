import { expect, test } from 'vitest';
import { DeviceKeeper } from './DeviceKeeper';

/** A device whose acquisitions wait until they are let through, and all that happens to it. */
function keep({ isWanted = true, chosen = 'built-in' as string | undefined } = {}) {
  const events: string[] = [];
  const order = { isWanted, chosen };
  let letThrough: ((error?: Error) => void) | undefined;
  const device = {
    acquire: () =>
      new Promise<void>((resolve, reject) => {
        events.push('acquire');
        letThrough = (error) => (error ? reject(error) : resolve());
      }),
    release: () => void events.push('release'),
  };
  const keeper = new DeviceKeeper({
    isWanted: () => order.isWanted,
    async findChoice() {
      const { chosen: key } = order;
      const setUp = () => {
        events.push(`set up ${key}`);
        return device;
      };
      return key === undefined ? undefined : { key, setUp };
    },
    onChange: () => events.push(keeper.isInUse ? 'on' : 'off'),
    onFailure: () => {
      events.push('failure');
      order.isWanted = false;
    },
  });
  return {
    events,
    keeper,
    order,
    wish(change: Partial<typeof order>) {
      Object.assign(order, change);
      void keeper.updateChoice();
    },
    async acquires(error?: Error) {
      await expect.poll(() => letThrough).toBeDefined();
      letThrough?.(error);
      letThrough = undefined;
      await Promise.resolve();
    },
  };
}

test('a device that nobody wants any more when it arrives is released at once', async () => {
  const { keeper, events, wish, acquires } = keep();
  const done = keeper.update();
  await expect.poll(() => events).toContain('acquire');
  wish({ isWanted: false });
  wish({ isWanted: true });
  wish({ isWanted: false });
  await acquires();
  await done;
  expect(events).toEqual(['set up built-in', 'acquire', 'on', 'release', 'off']);
});

test('another choice changes a device in use, the same one leaves it alone', async () => {
  const { keeper, events, wish, acquires } = keep();
  const first = keeper.update();
  await acquires();
  await first;
  events.length = 0;
  await keeper.updateChoice();
  expect(events).toEqual([]);

  wish({ chosen: 'headset' });
  await acquires();
  await keeper.update();
  expect(events).toEqual(['release', 'off', 'set up headset', 'acquire', 'on']);
});

test.each([
  ['falls back to one that is left', 'built-in', ['off', 'set up built-in', 'acquire', 'on']],
  ['is off where none is left', undefined, ['off', 'failure', 'off']],
])('an unplugged device %s', async (_, chosen, expected) => {
  const { keeper, events, order, acquires } = keep({ chosen: 'headset' });
  const first = keeper.update();
  await acquires();
  await first;
  events.length = 0;
  order.chosen = chosen;
  const settled = keeper.handleLoss();
  if (chosen) await acquires();
  await settled;
  expect(events).toEqual(expected);
});

test('a device that cannot be had is given up, and looked up anew by the next wish', async () => {
  const { keeper, events, wish, acquires } = keep();
  const first = keeper.update();
  await acquires(new Error('It is in use elsewhere'));
  await first;
  expect(events).toEqual(['set up built-in', 'acquire', 'failure', 'off']);

  wish({ isWanted: true, chosen: 'headset' });
  await acquires();
  await keeper.update();
  expect(events.slice(4)).toEqual(['set up headset', 'acquire', 'on']);
});
