/*
 * Asks questions and tells notices, ends them in different ways, and checks what their promises
 * resolve to and which titles are left in the container for modals. An answer gives its value, or
 * true if it has none; a refusal gives false; a question taken away from outside gives undefined.
 * Dialogs opened within `inUsersTurn` count as asked for by the user and are modal, while
 * questions opened without it stand aside from the page. The deletion question also ends when the
 * current `subject` raises "gone".
 */
import { page, userEvent } from '@vitest/browser/context';
import Backbone from 'backbone';
import { beforeEach, expect, test } from 'vitest';
import { ask, type Question, tell, untilEvent } from '../../core/alerts';
import { inUsersTurn, stageEachTest } from '../../testing';
import { BaseView } from '../view';
import { dialogHost } from '.';

const stage = stageEachTest();

const press = (name: string) => page.getByRole('button', { name, exact: true }).click();
/**
 * Dialogs are appended as they open, so the titles come in the order of opening.
 */
const shownTitles = () => [...document.querySelectorAll('#main-modal .popup__title')].map((title) => title.textContent);

/** What a deletion is about. It raises "gone". */
let subject: Backbone.Model;
beforeEach(() => {
  subject = new Backbone.Model();
});

const yes = { title: 'Yes' };
/**
 * Built anew on each call, so that it listens to the `subject` of the running test and not to an
 * earlier one.
 */
const deletion = (): Question<'me' | 'all'> => ({
  title: 'Delete?',
  answers: [
    { title: 'For me', value: 'me' },
    { title: 'For all', value: 'all' },
  ],
  until: [untilEvent(subject, 'gone')],
});

// The rows that end in undefined are those in which nobody answered. The next question of the user
// ends the first because both are modal questions without a topic, and only one such is open at a
// time.
test.each<[string, () => unknown, unknown]>([
  ['the first answer', () => press('For me'), 'me'],
  ['another answer', () => press('For all'), 'all'],
  ['Enter', () => userEvent.keyboard('{Enter}'), 'me'],
  ['Cancel', () => press('Cancel'), false],
  ['Escape', () => userEvent.keyboard('{Escape}'), false],
  ['the end of what it is about', () => subject.trigger('gone'), undefined],
  ["the user's next question", () => inUsersTurn(() => void ask({ title: 'Leave?', answers: [yes] })), undefined],
  ['the end of the session', () => dialogHost.closeAll(), undefined],
])('a question resolves at %s, and is gone', async (_, end, result) => {
  // Kept without awaiting, since the question has to be open while `end` acts on it.
  const answer = inUsersTurn(() => ask(deletion()));
  await end();
  await expect(answer).resolves.toBe(result);
  expect(shownTitles()).not.toContain('Delete?');
});

test('what a session has left to say is not shown beside the next sign-in', async () => {
  const answer = ask(deletion());
  dialogHost.endSession();
  await expect(answer).resolves.toBeUndefined();
  // With no session, the host shows nothing and calls `closed` straight away, which resolves the
  // notice to false.
  await expect(tell({ title: 'Not saved' })).resolves.toBe(false);
  // `isForSignIn` is what lets this one through.
  void tell({ title: 'Bad link', isForSignIn: true });
  expect(shownTitles()).toEqual(['Bad link']);
  dialogHost.beginSession();
  void ask(deletion());
  // A notice and a question don't share a topic, so the notice stays.
  expect(shownTitles()).toEqual(['Bad link', 'Delete?']);
});

test('a notice covers a question and a form, and takes neither away', async () => {
  const content = new BaseView();
  const form = { title: 'Name?', subview: { template: content }, answers: [{ title: 'Save', isBtnDisabled: true }] };
  // The subview makes the first one a form although it has an answer. That gives one of each kind,
  // and all three stay open.
  const [name, answer, isClosed] = inUsersTurn(() => [ask(form), ask(deletion()), tell({ title: 'Offline' })]);
  expect(shownTitles()).toEqual(['Name?', 'Delete?', 'Offline']);

  // The notice is on top and takes the Enter; the Escape after it reaches the question below.
  await userEvent.keyboard('{Enter}');
  await expect(isClosed).resolves.toBe(true);
  await userEvent.keyboard('{Escape}');
  await expect(answer).resolves.toBe(false);
  // Save starts out disabled and can be pressed only after the content reports that it is ready.
  content.trigger('ready', true);
  await press('Save');
  await expect(name).resolves.toBe(true);
});

test("a question that comes by itself takes no other's place, and each says what it is about", async () => {
  const answer = inUsersTurn(() => ask({ ...deletion(), subtitle: 'Book club' }));
  const join = (subtitle: string) => ask({ title: 'Join?', subtitle, answers: [yes] });
  // A question that stands aside gets its topic from title and subtitle. The second "Join? Chess"
  // therefore replaces the first, whose promise is the one kept, while "Join? Weekly sync" has a
  // place of its own.
  const [isRepeated] = [join('Chess'), join('Chess'), join('Weekly sync')];
  expect(shownTitles()).toEqual(['Delete?', 'Join?', 'Join?']);
  await expect(isRepeated).resolves.toBeUndefined();
  // The accessible name joins title and subtitle, which tells the two "Join?" dialogs apart.
  for (const name of ['Join? Chess', 'Join? Weekly sync', 'Delete? Book club'])
    await expect.element(page.getByRole('dialog', { name, exact: true })).toBeVisible();
  await press('For all');
  await expect(answer).resolves.toBe('all');
  expect(shownTitles()).toEqual(['Join?', 'Join?']);
});

test.each([
  ['the answer', () => press('Stay'), true],
  ['its refusal', () => press('Leave'), false],
  ['the end of what it is about', () => subject.trigger('gone'), undefined],
])('a question that nobody asked for hears no Enter, and resolves at %s', async (_, end, result) => {
  const until = [untilEvent(subject, 'gone')];
  const answer = ask({ title: 'Recorded', answers: [{ title: 'Stay' }], cancelBtn: 'Leave', until });
  await expect.element(page.getByRole('dialog', { name: 'Recorded' })).toBeVisible();
  // If this Enter counted, the answer would be true, and the rows that expect false and undefined
  // would fail.
  await userEvent.keyboard('{Enter}');
  await end();
  await expect(answer).resolves.toBe(result);
});

test('a question that nobody asked for leaves the user the field and the page', async () => {
  stage.page.innerHTML = '<input><button style="position: fixed; top: 300px; left: 400px">Beneath</button>';
  const field = stage.page.querySelector('input') as HTMLInputElement;
  const pressed: string[] = [];
  stage.page.querySelector('button')?.addEventListener('click', () => pressed.push('beneath'));
  field.focus();
  await userEvent.keyboard('Hel');
  const answer = ask({ title: 'Recorded', answers: [{ title: 'Stay' }], cancelBtn: 'Leave' });
  await expect.element(page.getByRole('dialog', { name: 'Recorded' })).toBeVisible();
  // Escape right after typing belongs to the field, so the dialog must still be there.
  await userEvent.keyboard('lo{Escape}');
  await expect.element(page.getByRole('dialog', { name: 'Recorded' })).toBeVisible();
  await userEvent.keyboard('{Enter}');
  expect(field.value).toBe('Hello');
  // The dialog has no hold on the page, so the click reaches the button beneath.
  await press('Beneath');
  expect(pressed).toEqual(['beneath']);
  // The user has left the field, so this Escape refuses the question.
  await userEvent.keyboard('{Escape}');
  await expect(answer).resolves.toBe(false);
});

test('Escape puts away a question that nobody asked for, and never means an answer that ends something', async () => {
  const answer = ask({ title: 'Recorded', answers: [{ title: 'Stay' }], cancelBtn: 'Leave', isCancelDanger: true });
  await expect.element(page.getByRole('dialog', { name: 'Recorded' })).toBeVisible();
  // Undefined and not false: with `isCancelDanger`, Escape removes the dialog without running its
  // cancel step.
  await userEvent.keyboard('{Escape}');
  await expect(answer).resolves.toBeUndefined();
});

test('a question hears no Enter while it is still coming into sight', async () => {
  const sheet = new CSSStyleSheet();
  // The long animation keeps the dialog coming into sight for as long as the sheet is in place.
  sheet.replaceSync('.popup-layout { animation: ui-unread 1000s !important }');
  document.adoptedStyleSheets.push(sheet);
  const answer = inUsersTurn(() => ask(deletion()));
  await userEvent.keyboard('{Enter}');
  expect(shownTitles()).toEqual(['Delete?']);
  // Without the sheet the wait is over, and the next Enter gives the first answer.
  document.adoptedStyleSheets.pop();
  await userEvent.keyboard('{Shift}{Enter}');
  await expect(answer).resolves.toBe('me');
});

// The same words are typed in each row, so only the kind of field and what happens to it later
// decide whether closing asks first.
test.each<[string, string, object, boolean]>([
  ['a new text', '<textarea></textarea>', {}, true],
  ['a changed text', '<input value="Away">', {}, true],
  ['what is looked for', '<input type="search">', {}, false],
  ['what is on its way', '<input>', { inert: true }, false],
  ['what an earlier step has used', '<input>', { hidden: true }, false],
])('by Escape, a form does not go without a question with %s', async (_case, markup, later, mustAsk) => {
  const content = Object.assign(document.createElement('div'), { innerHTML: markup });
  const form = { title: 'Status', subview: { template: content }, answers: [{ title: 'Save' }] };
  const answer = inUsersTurn(() => ask(form));
  await userEvent.click(content.firstElementChild as Element);
  await userEvent.keyboard('till noon');
  // Set after the typing: whether written text still counts is judged when Escape is pressed, not
  // when it is typed.
  Object.assign(content, later);

  await userEvent.keyboard('{Escape}');
  expect(shownTitles()).toEqual(mustAsk ? ['Status', 'Close without saving?'] : []);
  if (mustAsk) {
    // Escape on the second question keeps the form. The next one brings the question back, and
    // only Close lets the form go, which counts as a refusal.
    await userEvent.keyboard('{Escape}');
    expect(shownTitles()).toEqual(['Status']);
    await userEvent.keyboard('{Escape}');
    await press('Close');
  }
  await expect(answer).resolves.toBe(false);
});
