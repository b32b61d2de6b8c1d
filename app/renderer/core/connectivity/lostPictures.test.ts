import { expect, test } from 'vitest';
import { stageWithServerEachTest } from '../../testing';
import { APP_EVENTS, channel } from '../bus';
import { config } from '../config';
import { askAgainForLostPictures } from '.';

const stage = stageWithServerEachTest();
const STAND_IN = 'data:image/svg+xml,<svg xmlns="http://www.w3.org/2000/svg" width="5" height="5"/>';

test('a picture that did not come is asked for again when the line is back, whatever stood in for it', async () => {
  stage.onClose(askAgainForLostPictures());
  const path = '/avatar/user/lost';
  // Three drops, one for the first request of each picture.
  await stage.server.knobs.dropRequest({ path, times: 3 });
  const address = `${config.APIEndpoint}${path}`;
  const [plain, replaced, moved] = [1, 2, 3].map((number) => {
    const picture = stage.page.appendChild(new Image());
    picture.src = `${address}?${number}`;
    return picture;
  }) as [HTMLImageElement, HTMLImageElement, HTMLImageElement];
  const replace = () => Object.assign(replaced, { src: STAND_IN });
  replaced.addEventListener('error', replace, { once: true });
  const asked = async () => (await stage.server.requests(path)).length;
  await expect.poll(() => [plain.complete, replaced.naturalWidth, moved.complete]).toEqual([true, 5, true]);
  const another = moved.src.replace('lost', 'another');
  moved.src = another;

  await stage.server.knobs.dropRequest({ path, times: 2 });
  channel('socket-channel').trigger(APP_EVENTS.SOCKET_RECONNECT);
  // Three first requests and two repeats: `moved` now shows another fetched address, so it is
  // passed over.
  await expect.poll(asked).toBe(5);
  await expect.poll(() => replaced.src).toBe(STAND_IN);

  channel('socket-channel').trigger(APP_EVENTS.SOCKET_RECONNECT);
  await expect.poll(() => [plain.naturalWidth > 5, replaced.naturalWidth > 5]).toEqual([true, true]);
  expect([await asked(), moved.src]).toEqual([7, another]);
});
