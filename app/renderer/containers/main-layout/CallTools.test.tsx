/*
 * Starts a call on a test stage and ends it from the strip's own button, then checks both the page
 * and the server's record.
 */
import { page } from '@vitest/browser/context';
import { expect, test } from 'vitest';
import { callStageEachTest } from '../../call-engine/testing/callStage';
import { CallTools } from './CallTools';

const stage = callStageEachTest();

test('a call that the server makes late can be ended from the strip, and rings nowhere any more', async () => {
  stage.render(<CallTools />);
  const hangUp = page.getByRole('button', { name: 'Hang up' });
  await stage.call(stage.idOf('benjamin'));
  await hangUp.click();
  expect(hangUp.query()).toBeNull();
  const told = async () => (await stage.server.record()).events.map(({ name }) => name);
  // The event reaches the server some time after the click, so its record is polled.
  await expect.poll(told).toContain('conference_cancel');
});
