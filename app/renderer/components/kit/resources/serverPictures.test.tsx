/*
 * Checks against the stage's server how pictures are fetched, shown and retried, by comparing what
 * the page displays with what the server recorded. Sign-in and special answers, where a test needs
 * them, come before rendering, because rendering sets off the request. Recorded paths and tokens
 * are read once the page shows the expected picture.
 */
import { page } from '@vitest/browser/context';
import { expect, onTestFinished, test, vi } from 'vitest';
import { stageWithServerEachTest } from '../../../testing';
import { AvatarContainer, PublicResourceImg } from '.';

const stage = stageWithServerEachTest();
const requestedPaths = async () =>
  (await stage.server.record()).requests.map(({ path }) => path).filter((path) => path.includes('picture'));

test("a server picture comes through the page's client and replaces its loader; an empty one shows nothing", async () => {
  stage.render(
    <>
      <PublicResourceImg src="/api/v2/avatar/user/picture" alt="Reaction" width={24} />
      <PublicResourceImg src="" />
    </>,
  );
  await expect.element(page.getByRole('img', { name: 'Reaction' })).toBeVisible();
  // One element in all: the first picture's loader has gone, and the empty source left neither a
  // picture nor a loader.
  expect(stage.page.querySelectorAll('img, svg')).toHaveLength(1);
  // Sample people are drawings, and those come a second time, past the host.
  expect(new Set(await requestedPaths())).toEqual(new Set(['/api/v2/avatar/user/picture']));
});

test("a picture is asked for with the user's token, and again with a new one when that has run out", async () => {
  const { newToken } = await stage.signIn();
  await stage.server.knobs.answer401('/avatar/user/picture');
  stage.render(<PublicResourceImg src="/api/v2/avatar/user/picture" alt="Reaction" width={24} />);
  await expect.element(page.getByRole('img', { name: 'Reaction' })).toBeVisible();
  const tokens = (await stage.server.requests('/avatar/user/picture')).map(({ headers }) => headers['access-token']);
  expect(tokens.slice(0, 2)).toEqual([newToken, expect.not.stringContaining(newToken)]);
  // A request without the header would also pass the negated match above, so the second token must
  // be shown to exist.
  expect(tokens[1]).toBeTruthy();
});

test('a picture that the server does not have keeps its loader, tells the caller and logs no token', async () => {
  const { newToken } = await stage.signIn();
  const log = vi.spyOn(console, 'error').mockImplementation(() => {});
  onTestFinished(() => log.mockRestore());
  const onError = vi.fn();
  stage.render(<PublicResourceImg src="/no/such/picture" onError={onError} />);
  // One call without arguments: the caller learns of the failure but gets no error object.
  await expect.poll(() => onError.mock.calls).toEqual([[]]);
  expect(stage.page.querySelector('.public-resource-img__loader')).not.toBeNull();
  expect(JSON.stringify(log.mock.calls)).toContain('404');
  expect(JSON.stringify(log.mock.calls)).not.toContain(newToken);
});

test.each([
  ['picture', '/api/v2/avatar/user/picture'],
  ['room/picture', '/api/v2/avatar/room/picture'],
])('the avatar "%s" is asked for at %s', async (src, path) => {
  stage.render(<AvatarContainer src={src} alt="Avatar" />);
  await expect.element(page.getByRole('img', { name: 'Avatar' })).toHaveAttribute('src', stage.server.address + path);
  // A list, not a set: a second request for the same path would fail here.
  expect(await requestedPaths()).toEqual([path]);
});
