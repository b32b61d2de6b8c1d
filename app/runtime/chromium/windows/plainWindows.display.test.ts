import { expect, test } from 'vitest';
import { nextEvent } from '../../common/Emitter';
import { COLOR, stageOnDisplay } from '../../testing/displayTrial';

const stage = stageOnDisplay({ plainWindows: true });

test('without the X11 layer a window has a frame, minimises to hide, and can still refuse to close', async () => {
  const window = await stage.showMain();
  window.on('closing', (request) => request.refuse());
  await stage.sees(400, 400, COLOR.page);
  expect(window.pageState.hasFrame).toBe(true);
  await expect.poll(() => window.contents.call(() => [innerWidth, innerHeight])).toEqual([700, 500]);

  await Promise.all([nextEvent(window, 'closing'), stage.user.does('key alt+F4')]);
  window.hide();
  await stage.sees(400, 400, COLOR.desk);
  expect(await stage.user.windowTitles()).toHaveLength(1);

  window.show();
  await stage.sees(400, 400, COLOR.page);
  await expect.poll(() => window.state).toMatchObject({ isVisible: true, isMinimized: false });
});
