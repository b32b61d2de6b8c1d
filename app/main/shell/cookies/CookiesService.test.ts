/*
 * Runs the cookie service against a test host: clearing goes by address, and a page that asks for
 * a cookie is refused.
 */
import { expect, test } from 'vitest';
import { startHost } from '../../testing/startHost';
import { TYPES } from '../container';

test('clearing one address leaves the cookies of another, and no page can read any', async () => {
  const { container, page } = await startHost();
  const cookies = container.get(TYPES.CookiesService);
  const url = 'https://chat.example';
  await cookies.set({ name: 'a', value: 'local' });
  for (const name of ['a', 'b']) await cookies.set({ url, name, value: 'remote' });
  await cookies.clearSpecific(url);
  expect([await cookies.get({ url, name: 'a' }), await cookies.get({ url, name: 'b' })]).toEqual([null, null]);
  expect(await cookies.get({ name: 'a' })).toMatchObject({ value: 'local' });

  container.get(TYPES.CookiesMediator);
  await expect(page.invoke('get-cookie', { name: 'a' })).rejects.toThrow('Refused');
});
