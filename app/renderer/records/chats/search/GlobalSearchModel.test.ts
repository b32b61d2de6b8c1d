/*
 * Runs searches against a staged server and checks both sides: the queries that arrive and what
 * the model's collections and flags hold afterwards. Answers are set up before the fetches that
 * use them, and each test starts signed in because the own id goes into the query.
 */
import { beforeEach, expect, test } from 'vitest';
import { encryptText } from '../../../core/cipher';
import { stageWithServerEachTest } from '../../../testing';
import { livingUsers } from '../../users';
import { GlobalSearchModel } from '..';
import { ownId } from '../chats.fixture';

const stage = stageWithServerEachTest();
const finds = (data: object, status = 200) =>
  stage.server.knobs.answerWith({ path: '/search', status, body: { code: 1, data } });
const people = (count: number, first = 0) => ({
  users: { list: Array.from({ length: count }, (_none, index) => ({ _id: `u${first + index}` })) },
});
/**
 * The leading question mark and the changing `_` parameter are cut off, so that whole queries can
 * be compared.
 */
const queries = async () =>
  (await stage.server.requests('/search')).map(({ search }) => search.replace(/^\?|&_=\d+/g, ''));

beforeEach(async () => void (await stage.signIn()));

test('found messages come deciphered, and the text travels as one value', async () => {
  const search = new GlobalSearchModel({ searchType: 3, searchSize: 3, excludeRoomIds: ['a', 'b'] });
  await finds({
    messages: { list: [{ _id: 'm', message: encryptText('R&D'), attributes: {}, room: { users: [1, 2] } }, null] },
  });
  // The text ends in half of a surrogate pair, which is missing from the expected keyword, while
  // `&` arrives as `%26` and does not start a new parameter.
  await search.fetch({ searchStr: 'R&D (*[\ud83d' });

  expect(search.getChatsWhere({ _id: 'm' }).map((hit) => hit.attributes)).toEqual([
    { _id: 'm', message: 'R&D', room: { users: [1, 2], usersCount: 2 } },
  ]);
  expect(await queries()).toEqual([
    `keyword=R%26D%20(*%5B&size=3&type=3&history=1&page=1&excludeIds=${ownId()}&excludeRoomIds=a,b`,
  ]);
  expect(search.isReachedToEnd).toBe(false);
});

test('pages replace each other, a failed one is asked for again, and a short one is the last', async () => {
  const search = new GlobalSearchModel({ searchType: 1 });
  await finds(people(50));
  await finds({}, 500);
  await finds(people(2, 50));

  await search.fetch({ searchStr: 'ben' });
  await search
    .incrementPage()
    .fetch()
    .catch(() => {});
  await search.incrementPage().fetch();
  // Not awaited, because after the last page the promise never settles.
  search.incrementPage().fetch();

  // Two living users are left of 52, so the 50 of the first page were let go when the second
  // replaced them.
  expect([search.users.pluck('_id'), livingUsers.size, search.isFetching]).toEqual([['u50', 'u51'], 2, false]);
  // The failure put the page back from 2 to 1, so the next step asks for 2 again. The fourth fetch
  // sends nothing.
  expect((await queries()).map((query) => query.match(/page=(\d)/)?.[1])).toEqual(['1', '2', '2']);
  search.clear();
  expect([search.isReachedToEnd, livingUsers.size, search.get('users') === search.users]).toEqual([false, 0, true]);
});

test('a new text can be asked for at once after an abort', async () => {
  const search = new GlobalSearchModel({ searchType: 1 });
  await stage.server.knobs.answerWith({ path: '/search', body: { code: 1, data: people(1) }, times: 2 });
  search.fetch({ searchStr: 'old' });
  search.abortRequest();
  await search.fetch({ searchStr: 'new' });
  expect([search.users.length, (await queries()).at(-1)]).toEqual([1, expect.stringContaining('keyword=new')]);
});
