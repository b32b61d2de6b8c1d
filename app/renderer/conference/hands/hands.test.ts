/*
 * Checks the raised-hand list through the shared query cache, and the participant menu's rules as
 * a plain function. `listOf` fills the cache with pages, a `HandList` call changes them, and
 * `sizes` reads back what is left. The mocked request stays open until a test calls `answer`,
 * which is set when the query is made, so `raise` has to come before it.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { conferenceApi, handRaisingUserListQueries, type RaisedHand } from '../../calls';
import { queryClient } from '../../connection/query';
import { HandList } from './HandList';
import { type HandPages, participantsIn, transformHandRaisingParticipantsToPages } from './handPages';
import { offeredActions } from './menu/offeredActions';

const person = (_id: string, fields: Partial<RaisedHand> = {}) =>
  ({ _id, name: _id, type: 1, userStatus: 0, handRaisedAt: 1, isTempSpeaker: 0, ...fields }) as RaisedHand;

const { queryKey } = handRaisingUserListQueries.getHandRaising('call');
const data = () => queryClient.getQueryData(queryKey) as HandPages;
/** The pages' sizes, and what they count in all. */
const sizes = () => [data().pages.map(({ users }) => users.length), data().pages[0]?.totalCount];

/**
 * Each call of the mocked query replaces it, so it settles the latest request.
 */
let answer: (users: RaisedHand[]) => Promise<void>;

beforeEach(() => {
  queryClient.clear();
  vi.spyOn(conferenceApi, 'conferenceHandRaisingQuery').mockImplementation(() => {
    return new Promise((resolve) => {
      answer = async (users) => {
        const list = users.map((user) => ({ ...user, avatar: { thumbnail: { nameOnServer: '' } } }));
        resolve({ data: { list, page: 1, size: 20, totalCount: list.length } } as never);
        // Promise callbacks run before a timer, so the list has taken in the answer by the time a
        // test looks at it.
        await new Promise((settled) => setTimeout(settled));
      };
    });
  });
});

/** So many of all raised hands have been read, those of "user0", "user1" and so on. */
function listOf(loaded: number, total: number): HandList {
  const users = Array.from({ length: loaded }, (_, index) => person(`user${index}`));
  const pages = transformHandRaisingParticipantsToPages(users, total);
  queryClient.setQueryData(queryKey, { pages, pageParams: pages.map(({ page }) => page) });
  return new HandList('call');
}

test('a hand that goes up is added at the end, or counted while not all are loaded', async () => {
  void listOf(20, 20).raise('ben');
  await answer([person('ben')]);
  expect([sizes(), participantsIn(data()).at(-1)?._id]).toEqual([[[20, 1], 21], 'ben']);

  // With 20 of 45 loaded, the new hand belongs after hands that have not been read: the page stays
  // at 20, and the count alone goes to 46.
  void listOf(20, 45).raise('ben');
  await answer([person('ben')]);
  expect(sizes()).toEqual([[20], 46]);
});

test('a hand that goes down leaves the list and the count, and the last one an empty list', () => {
  listOf(40, 45).lower('user3');
  // The hand was on the first page, yet that one is filled up from the second: 20 and 19, not 19
  // and 20.
  expect(sizes()).toEqual([[20, 19], 44]);
  listOf(1, 1).lower('user0');
  // One empty page remains, so `pages[0]` can still tell the count.
  expect(sizes()).toEqual([[0], 0]);
});

test.each<[string, (list: HandList) => void, unknown]>([
  ['its own', (list) => list.lower('ben'), [[2], 2]],
  ['every', (list) => list.lowerAll(), [[0], 0]],
])("%s lowering cancels the search for a raised hand's owner", async (_title, lower, expected) => {
  const list = listOf(2, 2);
  void list.raise('ben');
  // The search is still open here. Its late answer must not put the hand back, hence 2 and not 3
  // in the first row.
  lower(list);
  await answer([person('ben')]);
  expect(sizes()).toEqual(expected);
});

const ALL_ON = { media: { audio: 1, video: 1 }, secondaryMedia: { audio: 0, video: 1 } };
const [USUAL, ADMIN, SPEAKER] = [0, 2, 4];

// A row holds the title, the viewer's role, what differs in the other person, whether it is a
// conference, and the expected ids in menu order. The viewer is `anna`, so the row that sets this
// `_id` is about oneself.
test.each<[string, number, Partial<RaisedHand>, boolean, string]>([
  ['oneself', ADMIN, { _id: 'anna', ...ALL_ON }, true, 'lower-hand'],
  ['a listener on a listener', USUAL, ALL_ON, true, ''],
  ['a speaker on a listener', SPEAKER, ALL_ON, true, 'lower-hand make-temp-speaker'],
  ['a speaker on an admin', SPEAKER, { userStatus: ADMIN }, true, ''],
  ['a speaker in a regular call', SPEAKER, {}, false, ''],
  [
    'an admin on who has the floor',
    ADMIN,
    { ...ALL_ON, isTempSpeaker: 1 },
    true,
    'micro-off camera-off share-screen-off lower-hand make-admin make-speaker demoted-temp-speaker participant-disconnect delete-member',
  ],
  [
    'an admin on a guest who speaks',
    ADMIN,
    { type: 4, userStatus: SPEAKER },
    true,
    'lower-hand demoted-speaker participant-disconnect delete-member',
  ],
  [
    'an admin on an admin in a regular call',
    ADMIN,
    { userStatus: ADMIN },
    false,
    'lower-hand demoted-admin participant-disconnect delete-member',
  ],
])('the menu offers %s', (_title, role, fields, isConference, actions) => {
  expect(offeredActions(person('ben', fields), { userId: 'anna', role }, isConference).join(' ')).toBe(actions);
});
