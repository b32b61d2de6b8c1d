import { expect, test, vi } from 'vitest';
import { oneAtATime } from './oneAtATime';

test('one cancelled prompt answers all who wait, and a later call asks anew', async () => {
  const inTurn = oneAtATime();
  const ask = vi.fn().mockRejectedValueOnce(new Error('Cancelled')).mockResolvedValue('key');

  const outcomes = await Promise.allSettled([inTurn(ask), inTurn(ask)]);

  expect(outcomes.map(({ status }) => status)).toEqual(['rejected', 'rejected']);
  expect(ask).toHaveBeenCalledOnce();
  expect(await Promise.all([inTurn(ask), inTurn(ask)])).toEqual(['key', 'key']);
});
