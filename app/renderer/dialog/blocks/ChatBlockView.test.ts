import { afterEach, expect, test, vi } from 'vitest';
import { MessageDayModel } from '../../records/messages';
import { stageEachTest } from '../../testing';
import { ChatBlockView } from './ChatBlockView';

const stage = stageEachTest({ language: 'en' });
afterEach(() => void vi.useRealTimers());

test('a chat that stays open over New Year tells the old 1 January from the new one', () => {
  vi.useFakeTimers({ now: new Date(2026, 11, 31, 23, 59) });
  const { el } = stage.show(
    new ChatBlockView({ model: new MessageDayModel({ id: '01.01.2026', timestamp: new Date(2026, 0, 1).getTime() }) }),
  );
  expect(el.textContent?.trim()).toBe('01 Jan.');
  vi.advanceTimersByTime(60_000);
  expect(el.textContent?.trim()).toBe('01 Jan., 2026');
});
