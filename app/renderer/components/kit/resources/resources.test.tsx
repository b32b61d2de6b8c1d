import { page, userEvent } from '@vitest/browser/context';
import { useState } from 'react';
import { expect, test, vi } from 'vitest';
import { createDeferred, type Deferred } from '../../../../shared/createDeferred';
import { stageEachTest } from '../../../testing';
import { recordClip } from '../samples/recordClip';
import { catchErrorLog, settle, stopClock } from '../samples/testing';
import {
  AvatarContainer,
  type ResourceClient,
  useDelayedAppearance,
  useLoadResource,
  useMediaLoadingState,
  VideoPlayer,
} from '.';

const stage = stageEachTest();

async function showHook<Input, Output>(useHook: (input: Input) => Output, first: NoInfer<Input>) {
  const hook = { result: undefined as Output, change: async (_: Input) => {}, remove: async () => {} };
  // biome-ignore lint/correctness/noComponentHookFactories: made once for the one hook under test
  function User() {
    const [input, setInput] = useState(first);
    hook.result = useHook(input);
    hook.change = (next) => settle(() => setInput(next));
    return null;
  }
  await settle(() => {
    const { unmount } = stage.render(<User />);
    hook.remove = () => settle(unmount);
  });
  return hook;
}

function slowClient() {
  const requests: (Deferred<{ data: Blob }> & { signal: AbortSignal })[] = [];
  const client: ResourceClient = {
    get(_, { signal }) {
      const answer = createDeferred<{ data: Blob }>();
      requests.push(Object.assign(answer, { signal }));
      return answer;
    },
  };
  return { client, requests };
}

const read = async (address = '') => (await fetch(address)).text();

test('a short load shows no placeholder; a long one shows it from 500 ms until 500 ms after its end', async () => {
  const pass = stopClock();
  const hook = await showHook((isLoading: boolean) => useDelayedAppearance(isLoading), true);
  const steps = [
    [true, 300],
    [false, 300],
    [true, 499],
    [true, 1],
    [false, 499],
    [false, 1],
  ] as const;
  const shown = [];
  for (const [isLoading, ms] of steps) {
    await hook.change(isLoading);
    await pass(ms);
    shown.push(hook.result);
  }
  expect(shown).toEqual([false, false, false, true, true, false]);
});

test('a failed picture counts as loaded and failed together, 500 ms later', async () => {
  const pass = stopClock();
  const hook = await showHook(useMediaLoadingState, undefined);
  await settle(hook.result.handleError);
  expect(hook.result).toMatchObject({ isLoaded: false, isLoadedWithError: false });
  await pass(500);
  expect(hook.result).toMatchObject({ isLoaded: true, isLoadedWithError: true });
});

test('a replaced load is aborted silently and never wins; the address is released with its user', async () => {
  const { client, requests } = slowClient();
  const onError = vi.fn();
  const hook = await showHook((src: string) => useLoadResource({ src, client, onError }), 'first');
  await hook.change('second');
  await hook.change('third');
  await settle(() => requests[2]?.resolve({ data: new Blob(['third']) }));
  await settle(() => requests[0]?.resolve({ data: new Blob(['first']) }));
  await settle(() => requests[1]?.reject(new Error('aborted')));

  expect(requests.map(({ signal }) => signal.aborted)).toEqual([true, true, false]);
  expect([await read(hook.result.staticResourceUrl), hook.result.loading, onError.mock.calls]).toEqual([
    'third',
    false,
    [],
  ]);
  await hook.remove();
  await expect(read(hook.result.staticResourceUrl)).rejects.toThrow();
});

test('a failed load is logged and reported once, and keeps the previous address', async () => {
  const logged = catchErrorLog();
  const { client, requests } = slowClient();
  const onError = vi.fn();
  const hook = await showHook((src: string) => useLoadResource({ src, client, onError }), 'first');
  await settle(() => requests[0]?.resolve({ data: new Blob(['first']) }));
  await hook.change('second');
  await settle(() => requests[1]?.reject(new Error('404')));

  expect(onError.mock.calls).toEqual([[]]);
  expect(logged()).toContain('[useLoadResource] Failed to load resource');
  expect(await read(hook.result.staticResourceUrl)).toBe('first');
});

test('an avatar is asked of the server by its encoded name, and the default one shows when that fails', async () => {
  const asked: string[] = [];
  stage.page.addEventListener('error', (event) => asked.push((event.target as HTMLImageElement).src), true);
  stage.render(<AvatarContainer src="../a b.png" alt="Anna" />);
  await expect.element(page.getByRole('img', { name: 'Anna' })).toBeVisible();
  expect(asked).toEqual(['http://127.0.0.1:9/api/v2/avatar/user/..%2Fa%20b.png']);
});

/** A tenth of a second of silence: the smallest thing that a media element plays. */
function playableAddress(): string {
  const header = atob('UklGRkQDAABXQVZFZm10IBAAAAABAAEAQB8AAEAfAAABAAgAZGF0YSADAAA=');
  return URL.createObjectURL(
    new Blob([Uint8Array.from(header, (character) => character.charCodeAt(0)), new Uint8Array(800)]),
  );
}

test.each([
  ['playable content under an unknown type', playableAddress, 'loaded'],
  ['damaged content', () => URL.createObjectURL(new Blob(['damaged'])), 'failed'],
])('a hidden player reports %s once', async (_, address, outcome) => {
  const heard: string[] = [];
  stage.render(
    <VideoPlayer
      src={address()}
      type="video/x-unknown"
      isHidden
      onLoad={() => heard.push('loaded')}
      onError={() => heard.push('failed')}
    />,
  );
  await expect.poll(() => heard).toEqual([outcome]);
});

test('a video plays to its end at a press of the space bar', async () => {
  const onLoad = vi.fn();
  stage.render(<VideoPlayer src={await recordClip()} type="video/webm" onLoad={onLoad} />);
  await expect.poll(() => onLoad).toHaveBeenCalledOnce();
  const video = stage.page.querySelector('video') as HTMLVideoElement;
  await expect.element(page.getByRole('button', { name: 'play', exact: true })).toBeVisible();
  video.parentElement?.focus();
  await userEvent.keyboard(' ');
  await expect.poll(() => video.ended).toBe(true);
  expect([video.videoWidth, video.getVideoPlaybackQuality().totalVideoFrames > 1]).toEqual([320, true]);
});
