/*
 * Checks, case by case, which of the two lists a selective call sends, or that it sends none.
 */
import { expect, test } from 'vitest';
import { ALL_GROUP_MEMBERS as ALL } from '../../core/consts';
import { chooseWhomToRing, type MemberChoice } from './chooseWhomToRing';

/**
 * Each letter is one member's id; no letters give null, the picker's form of an empty list.
 */
const ids = (letters: string) => (letters ? [...letters] : null);

// The excluded list is sent while shorter than `(usersCount - 1) / 2`. With 5 users that is 2: one
// excluded goes out as `a`, two switch to the selected `cd`, unless the ids are not all loaded.
test.each<[string, number, Partial<MemberChoice>, [string, string] | undefined]>([
  ['nobody', 5, {}, undefined],
  ['nobody, after one was ticked and unticked', 50, { excluded: ids('a') }, undefined],
  ['everybody', 5, { selected: ALL }, ['', '']],
  ['everybody but one', 5, { selected: ALL, excluded: ids('a'), allSelectedIds: ids('bcd') }, ['', 'a']],
  ['everybody but half', 5, { selected: ALL, excluded: ids('ab'), allSelectedIds: ids('cd') }, ['cd', '']],
  ['everybody but half, not all loaded', 5, { selected: ALL, excluded: ids('ab') }, ['', 'ab']],
  ['everybody, then all unticked', 3, { selected: ALL, excluded: ids('ab'), allSelectedIds: [] }, undefined],
  ['a small group as it opened', 4, { selected: ids('abc') }, ['abc', '']],
  ['a small group without one', 5, { selected: ids('bcd'), excluded: ids('a') }, ['', 'a']],
  ['a small group without half', 5, { selected: ids('cd'), excluded: ids('ab') }, ['cd', '']],
  ['two picked, one taken back', 50, { selected: ids('a'), excluded: ids('b'), beganFromNobody: true }, ['a', '']],
])('rings nobody who is unticked: %s', (_name, usersCount, choice, lists) => {
  // Each case overrides just what it names. An undefined `lists` passes through as the expected
  // result.
  const nobody = { selected: null, excluded: null, beganFromNobody: false, allSelectedIds: null };
  expect(chooseWhomToRing({ ...nobody, ...choice }, usersCount)).toEqual(
    lists && { selectedParticipants: ids(lists[0]), excludedParticipants: ids(lists[1]) },
  );
});
