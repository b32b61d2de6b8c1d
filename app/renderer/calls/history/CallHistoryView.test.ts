import { expect, test } from 'vitest';
import { CallHistoryChatModel } from '../../records/calls';
import { stageWithServerEachTest } from '../../testing';
import { CallHistoryView } from './CallHistoryView';

const stage = stageWithServerEachTest();
const at = (day: number, hours: number, minutes: number) => new Date(2024, 4, day, hours, minutes).getTime();

test('a call stands under the day of the time that it shows, also when it goes on beyond midnight', async () => {
  await stage.signIn();
  const conferences = [
    { _id: 'noon', created: at(7, 12, 0), lastUpdate: at(7, 12, 10), ended: at(7, 12, 10) },
    { _id: 'late', created: at(7, 23, 50), lastUpdate: at(7, 23, 50) },
  ];
  const body = { code: 1, data: { conferences } };
  await stage.server.knobs.answerWith({ path: '/user/conference/list/3-team/0/new', body });
  const view = stage.show(new CallHistoryView({ model: new CallHistoryChatModel({ roomID: '3-team' }) }));
  const daysAndTimes = () =>
    view
      .$('h3, time')
      .toArray()
      .map(({ textContent }) => textContent?.match(/^[\d:]+/)?.[0]);
  await expect.poll(daysAndTimes).toEqual(['07', '23:50', '12:10']);

  view.collection.get('late')?.set({ ended: at(8, 0, 20), lastUpdate: at(8, 0, 20) });
  expect(daysAndTimes()).toEqual(['08', '00:20', '07', '12:10']);
});
