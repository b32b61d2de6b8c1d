/*
 * Opens the statistics modal on a call noted at a staged server and reads what it shows.
 * openStatistics decides how many accounts took part; the tests then check the figures, the
 * paging, a call with too few participants and a change of the room's setting while the modal is
 * open.
 */
import { page } from '@vitest/browser/context';
import { expect, test } from 'vitest';
import { onSocket } from '../../records/chats/chats.fixture';
import { stageWithServerEachTest } from '../../testing';
import { ConferenceInformationModal } from './ConferenceInformationModal';

const stage = stageWithServerEachTest();
/**
 * Leaves out the header but counts the row that asks for the next page.
 */
const rows = () => page.getByRole('row').elements().length - 1;
const sees = (text: string) => expect.element(page.getByText(text)).toBeVisible();

async function openStatistics(connected: number): Promise<string> {
  const { accounts, knobs, roomId } = stage.server;
  // 3_723_000 ms are 1 hour, 2 minutes and 3 seconds, shown as 01:02:03.
  const created = Date.now() - 3_723_000;
  await stage.signIn();
  const roomID = `3-${roomId}`;
  await knobs.noteCall({
    ...{ id: 'meeting', roomID, typeUnion: 3, targetId: roomId, typeMedia: 1, callType: 'regular_call' },
    ...{ userInitiate: accounts[0].id, created, ended: created + 3_723_000 },
    users: accounts.map(({ id }, index) => ({
      ...{ id, typeDirection: index ? 1 : 2, status: index < connected ? 5 : 4, ended: created + 3_723_000 },
      started: index < connected ? created : undefined,
    })),
  });
  stage.render(<ConferenceInformationModal roomId={roomID} conferenceId="meeting" onClose={() => {}} />);
  return roomID;
}

test('shows the figures and the first 7 participants, and the others at the end of the list', async () => {
  await openStatistics(9);
  await sees('Scroll down to load more');
  expect(
    page
      .getByRole('definition')
      .elements()
      .map((value) => value.textContent),
  ).toMatchObject([expect.stringMatching(/, \d\d:\d\d:\d\d$/), '01:02:03', '9']);
  // Seven participants and the fetch row; after the second page nine participants, with the fetch
  // row gone.
  expect(rows()).toBe(8);
  page.getByText('Scroll down').element().scrollIntoView();
  await expect.poll(rows).toBe(9);
});

test('a conference of one was none, and a member learns when only administrators may read', async () => {
  const roomID = await openStatistics(1);
  await sees('No information about the conference');
  // One participant is not more than 1, so the query for the figures stays disabled.
  expect(await stage.server.requests('/conference/meeting/statistics')).toEqual([]);

  await stage.server.knobs.answerWith({ path: '/conference/meeting/participants/statistics', status: 403 });
  // Names the same room and carries the setting, so the queries are reset and the new read meets
  // the 403 queued above.
  onSocket('UPDATE_CHAT', { roomID, showCallStatisticsAdminsOnly: 1 });
  await sees('Conference information is not available for viewing');
});
