import { expect, test } from 'vitest';
import { APP_EVENTS, channel } from '../../core/bus';
import { mediaStageEachTest } from '../../media/testing/mediaStage';
import { MessagesPinnedBanner } from './MessagesPinnedBanner';

const stage = mediaStageEachTest();

test('a small picture that was lost with the line comes when it is back', async () => {
  const { knobs, accounts, requests } = stage.server;
  const [photo] = await stage.receive('photo', 'The lake');
  await knobs.pin(accounts[1].id, [photo?._id ?? '']);
  const path = `/${photo?.file?.thumb?.name}`;
  await knobs.dropRequest({ path });
  stage.render(<MessagesPinnedBanner chatModel={stage.chat} />);
  const preview = () => stage.page.querySelector('.pinned-banner__preview');
  await expect.poll(() => requests(path)).toHaveLength(1);
  await expect.poll(preview).toBeNull();

  channel('socket-channel').trigger(APP_EVENTS.SOCKET_RECONNECT);
  await expect.poll(() => preview()?.querySelector('img')?.naturalWidth).toBeTruthy();
});
