import { expect, test, vi } from 'vitest';
import { stageEachTest } from '../../testing';
import { offlineManager } from '.';

const stage = stageEachTest();
const network = (state: 'online' | 'offline') => dispatchEvent(new Event(state));

test('shows the bar at once, the other placeholders when a screen asks, and hides all when the network is back', () => {
  const names = [
    'offline-network',
    'offline-loader-sidebar',
    'dialog-offline',
    'new-dialog-offline',
    'offline-details-info',
  ];
  stage.page.innerHTML = names.map((name) => `<p class="${name}" style="display: none"></p>`).join('');
  const shown = () =>
    [...stage.page.querySelectorAll('p')].filter((p) => p.style.display === 'flex').map((p) => p.className);
  const { handleSidebar, handleDialog, handleNewDialog, handleDetailsInfo } = offlineManager;

  network('offline');
  handleSidebar(3);
  expect(shown()).toEqual(['offline-network']);
  for (const handle of [handleSidebar, handleDialog, handleNewDialog, handleDetailsInfo]) handle();
  expect(shown()).toEqual(names);

  network('online');
  expect(shown()).toEqual([]);
  expect([stage.host.sentOn('offline').length, stage.host.sentOn('online').length]).toEqual([1, 1]);
});

test('repeats a request once, but not one that failed before the network went', () => {
  const [before, meanwhile] = [vi.fn(), vi.fn()];
  offlineManager.lastErrorRequest = before;
  for (const state of ['offline', 'online', 'offline'] as const) network(state);
  offlineManager.lastErrorRequest = meanwhile;
  for (const state of ['online', 'online'] as const) network(state);
  expect([before.mock.calls.length, meanwhile.mock.calls.length]).toEqual([0, 1]);
});

test('a guarded action does nothing while offline', () => {
  const counter = {
    count: 0,
    add: offlineManager.checkOfflineDecorator(function (this: { count: number }, step: number) {
      this.count += step;
      return this.count;
    }),
  };
  network('offline');
  expect(counter.add(5)).toBe(false);
  network('online');
  expect(counter.add(2)).toBe(2);
});
