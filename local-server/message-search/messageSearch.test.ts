import { expect, test } from 'vitest';
import { type Json, startWithPeople } from '../testing';

test('finds texts and file names in both alphabets, by sender and time, newest first and from page 0', async () => {
  const { anna, ben, knobs, room } = await startWithPeople();
  const report = knobs.write(anna.id, room, 'ОТЧЁТ is 100% ready');
  const file = knobs.sendSample(ben.id, room, 'audio', 'Отчёт.mp3');
  const thanks = knobs.write(ben.id, room, 'Thanks');
  const find = async (query: Record<string, string | number>) => {
    const { list } = await anna.ask(`GET /message/search?${new URLSearchParams({ roomID: room, ...query } as Json)}`);
    return list.map(({ _id }: Json) => _id);
  };

  expect(await find({ keyword: 'отчёт' })).toEqual([file._id, report._id]);
  expect(await find({ keyword: 'отчёт', size: 1, page: 1 })).toEqual([report._id]);
  expect(await find({ keyword: '%' })).toEqual([report._id]);
  expect(await find({ senderId: ben.id })).toEqual([thanks._id, file._id]);
  expect(await find({ minDate: report.created, maxDate: file.created })).toEqual([file._id, report._id]);
});
