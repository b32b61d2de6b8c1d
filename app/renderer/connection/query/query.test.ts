import { afterEach, expect, test, vi } from 'vitest';
import { ForbiddenError } from '../http';
import { cleanupQueryParams, getNextPageParamDefault, getNextPageParamLegacy, queryClient, removeQueryBatch } from '.';

afterEach(() => queryClient.clear());

test.each([
  [new Error('down'), 4],
  [new ForbiddenError(), 1],
])('a query that fails with %s is sent %i time(s)', async (error, times) => {
  const queryFn = vi.fn(() => Promise.reject(error));
  const { retry } = queryClient.getDefaultOptions().queries ?? {};
  await expect(queryClient.fetchQuery({ queryKey: ['x'], queryFn, retry, retryDelay: 0 })).rejects.toBe(error);
  expect(queryFn).toHaveBeenCalledTimes(times);
});

test.each([
  [25, 2, 3],
  [25, 3, undefined],
  [20, 2, undefined],
  [0, 1, undefined],
])('of %i entries in tens, page %i is followed by %s', (total, page, next) => {
  expect(getNextPageParamDefault({ totalCount: total, size: 10, page })).toBe(next);
  expect(getNextPageParamLegacy({ total, size: 10, page })).toBe(next);
});

test('empty parameters are dropped, 0 and false stay', () => {
  expect(Object.keys(cleanupQueryParams({ a: '', b: null, c: undefined, d: 0, e: false }))).toEqual(['d', 'e']);
});

test('a batch removes every query that begins with one of its keys', () => {
  for (const key of [
    ['room', 1],
    ['room', 2],
    ['pins', 1],
    ['pins', 2],
  ])
    queryClient.setQueryData(key, true);
  removeQueryBatch([['room'], ['pins', 1]]);
  expect(queryClient.getQueriesData({})).toEqual([[['pins', 2], true]]);
});
