/*
 * Rings two calls in turn at one and the same preview and checks that the tools come with each
 * call and go when it is hung up.
 */
import { page } from '@vitest/browser/context';
import { expect, test } from 'vitest';
import { recordCalls, stageEachTest } from '../../testing';
import { VideoPreviewModel, VideoPreviewView } from './VideoPreviewView';

const stage = stageEachTest();

test('each call that comes while the camera is tried can be ended there, and leaves nothing behind', async () => {
  const calls = recordCalls(stage);
  const { el } = stage.show(new VideoPreviewView({ model: new VideoPreviewModel() }));
  const tools = () => el.querySelectorAll('button').length;
  expect(tools()).toBe(0);
  // The second round proves that the first hang-up left the view able to show tools again.
  for (const room of ['3-team', '3-board']) {
    calls.ring(room);
    expect(tools()).toBe(1);
    await page.getByRole('button', { name: 'Hang up' }).click();
    expect(tools()).toBe(0);
  }
});
