/*
 * Shows two sliders and checks what the second one reports when it is set by script and by key.
 */
import { page, userEvent } from '@vitest/browser/context';
import { expect, test } from 'vitest';
import { stageEachTest } from '../../../testing';
import { SliderRangeComponent, SliderRangeModel } from '.';

const stage = stageEachTest();
const showSlider = (title: string) =>
  stage.show(new SliderRangeComponent({ model: new SliderRangeModel({ title, min: 20, step: 0.1, value: 50 }) }));

test('reports whole percentages, and ignores a manual zero', async () => {
  showSlider('Tray');
  const slider = showSlider('Taskbar');
  const selected: number[] = [];
  slider.on('selected', (value) => selected.push(value));
  // Rounded to 38 before it reaches the model, though the step of 0.1 allows 37.6.
  slider.manualSetValue(37.6);
  slider.manualSetValue(0);
  expect(slider.$('.slider-range__value').text()).toBe('38%');

  await page.getByText('Taskbar:').click();
  // End goes to the maximum, which is 100 by default.
  await userEvent.keyboard('{End}');
  expect(selected).toEqual([38, 100]);
});
