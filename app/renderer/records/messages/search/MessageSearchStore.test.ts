/*
 * Opens and then closes the chat search through its public function, reading the shared store
 * after each step.
 */
import { expect, test } from 'vitest';
import { getSearchDialogMessageInitialized, MessageSearchStore, setSearchDialogMessageInitialized } from '..';

// The sender and the dates are set directly on the store, as closing must clear them too.
// Filtering by Boolean leaves whatever survived, so an empty array means that all four are unset.
test('a hashtag opens the search, and closing it forgets every filter', () => {
  const chat = { chatType: 3, roomId: '3-weekly', _id: 'weekly' };
  setSearchDialogMessageInitialized(true, '#plan', chat);
  MessageSearchStore.getState().setSenderId('ben');
  MessageSearchStore.getState().setDateRange({ startDate: 1, endDate: 2 });
  expect(MessageSearchStore.getState()).toMatchObject({ isInitialized: true, keyword: '#plan', searchData: chat });
  expect(MessageSearchStore.getState().focusInputTimestamp).toBeGreaterThan(0);

  setSearchDialogMessageInitialized(false);

  const { keyword, senderId, dateRange, searchData } = MessageSearchStore.getState();
  expect([keyword, senderId, dateRange, searchData].filter(Boolean)).toEqual([]);
  expect(getSearchDialogMessageInitialized()).toBe(false);
});
