import { expect, test } from 'vitest';
import { COLOR, stageOnDisplay } from '../../../testing/displayTrial';

const stage = stageOnDisplay({}, ({ x }) => {
  x.setProperty(x.root, 'RESOURCE_MANAGER', 'STRING', Buffer.from('Xft.dpi:\t144\n'));
  return x.ask('GetInputFocus');
});

test('on a dense display host and page both count CSS pixels', async () => {
  const bounds = { x: 100, y: 100, width: 600, height: 400 };
  const window = await stage.showMain({ bounds });

  await stage.sees(150, 150, COLOR.bar);
  await stage.sees(1049, 749, COLOR.page);
  await stage.sees(1050, 750, COLOR.desk);
  // The browser rounds its page up by a pixel at such a scale.
  await expect.poll(() => window.contents.call(() => Math.abs(innerWidth - 600) <= 1 && devicePixelRatio)).toBe(1.5);
  expect(window.bounds()).toEqual(bounds);
  expect(stage.trial.runtime.displays.primary().bounds).toMatchObject({ width: 960, height: 600 });
});
