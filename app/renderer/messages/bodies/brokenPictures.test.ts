import { expect, test } from 'vitest';
import { movingPicture } from '../../../shared/testing/movingPicture';
import { loseVastPictures } from '../../core/pictures';
import { stageEachTest } from '../../testing';
import { mendBrokenPictures } from './brokenPictures';

const stage = stageEachTest();

test('a picture beside a link stays out of sight until it is known that the page can paint it', async () => {
  stage.onClose(loseVastPictures());
  mendBrokenPictures(stage.page);
  const address = URL.createObjectURL(new Blob([movingPicture(8000, 8000)], { type: 'image/gif' }));
  stage.page.innerHTML = `<span class="link-card__thumb"><img src="${address}"></span>`;
  const picture = stage.page.querySelector('img') as HTMLImageElement;
  const visibility = () => getComputedStyle(picture).visibility;
  expect(await new Promise((resolve) => picture.addEventListener('load', () => resolve(visibility())))).toBe('hidden');
  await expect.poll(visibility).toBe('visible');
});
