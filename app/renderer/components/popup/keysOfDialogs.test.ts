/*
 * Stacks a page, a form popup and one more dialog, presses Enter or Escape, and checks who
 * reacted. The page claims both keys first and the form opens over it, so whatever a case opens
 * lies on top of both. Each layer writes to `heard`, and the whole list is compared, so a key that
 * also reaches a lower layer fails the test by its extra entry.
 */
import { page, userEvent } from '@vitest/browser/context';
import { beforeEach, describe, expect, test } from 'vitest';
import { ask, tell } from '../../core/alerts';
import { inUsersTurn, stageEachTest } from '../../testing';
import { takeFocus } from '../focus';
import { MODAL_TYPE, ModalsStore } from '../kit/modals';
import { claimKey, View } from '../view';
import { BasePopupView } from '.';

const stage = stageEachTest();

/** Who has heard a key, in order. */
let heard: string[];
const hears = (who: string) => () => void heard.push(who);

/** A form with a field that keeps its name. It lies beneath whatever a case opens, and over the page's own field. */
@View({
  className: 'popup-layout',
  escapeEvent: 'form',
  enterSubmittedEvent: 'form',
  template: () => '<div class="popup"><input id="form-field"></div>',
})
class FormPopup extends BasePopupView {
  cancel = hears('form cancelled');
  submit = hears('form submitted');
}

/**
 * Names no event for Escape or Enter, so it claims neither key, yet must still keep both from the
 * form beneath.
 */
@View({ className: 'popup-layout', template: () => '<div class="popup"><input></div>' })
class ViewerPopup extends BasePopupView {}

beforeEach(() => {
  heard = [];
  stage.page.innerHTML = '<input id="page-field">';
  // Claimed before the form opens, so these lie at the bottom; "page's escape" in the list would
  // mean that the key fell through everything.
  for (const key of ['escape', 'enter'] as const) stage.onClose(claimKey(key, 'page', hears(`page's ${key}`)).release);
  const form = new FormPopup().open();
  stage.onClose(() => form.remove());
  for (const id of ['page-field', 'form-field']) {
    // Catches the raw key press too, so a field beneath the dialog that still received it would
    // show up.
    document.getElementById(id)?.addEventListener('keydown', ({ key }) => heard.push(`${id}: ${key}`));
  }
});

const yes = { title: 'Delete?', answers: [{ title: 'Yes' }] };
const nothing = { Enter: [], Escape: [] };

const DIALOGS: [string, () => unknown, { Enter: string[]; Escape: string[] }][] = [
  [
    'a question',
    () => void ask(yes).then((answer) => heard.push(`answer ${answer}`)),
    { Enter: ['answer true'], Escape: ['answer false'] },
  ],
  [
    'a notice over a question',
    () => {
      // This question stays open beneath the notice, so no "answer" entry may appear.
      void ask(yes).then((answer) => heard.push(`answer ${answer}`));
      void tell({ title: 'Offline' }).then(hears('notice closed'));
    },
    { Enter: ['notice closed'], Escape: ['notice closed'] },
  ],
  ['a popup that submits nothing', () => stage.show(new ViewerPopup()), nothing],
  [
    'a modal of the kit',
    () => void ModalsStore.getState().openModal(MODAL_TYPE.CONFIRMATION).then(hears('modal closed')),
    { Enter: [], Escape: ['modal closed'] },
  ],
];

describe.each(DIALOGS)('%s on top gets the keys', (_name, open, expected) => {
  test.each([
    ['Enter', 'page-field'],
    ['Escape', 'page-field'],
    ['Enter', 'form-field'],
    ['Escape', 'form-field'],
    ['Enter', 'the dialog'],
    ['Escape', 'the dialog'],
  ] as const)('%s, with the focus in %s', async (key, place) => {
    inUsersTurn(open);
    // The form is already one modal element; more than one means that the dialog of the case has
    // arrived, which may take a moment.
    await expect.poll(() => document.querySelectorAll('[aria-modal]').length).toBeGreaterThan(1);
    // "the dialog" is no element's id, so nothing is focused here and the focus stays where the
    // dialog has put it.
    document.getElementById(place)?.focus();
    await userEvent.keyboard(`{${key}}`);
    // Answers are noted when their promises resolve, after the press. The extra frame lets them,
    // and any late listener, reach the list.
    await new Promise(requestAnimationFrame);
    expect(heard).toEqual(expected[key]);
  });
});

test('a popup hears its keys for as long as it is open, and the next one beneath only afterwards', async () => {
  const form = new (class extends FormPopup {
    /**
     * Class fields are set after the base constructor has run, so this replaces the default of
     * true.
     */
    isCloseAfterSubmit = false;
    submit = hears('top submitted');
  })().open();
  await userEvent.keyboard('{Enter}{Enter}{Escape}');
  // "form cancelled" comes from the top popup, which inherits that hook; the form beneath has
  // heard nothing so far.
  expect([form.el.isConnected, ...heard]).toEqual([false, 'top submitted', 'top submitted', 'form cancelled']);
  await userEvent.keyboard('{Enter}');
  expect(heard.at(-1)).toBe('form submitted');
});

test('Enter submits a popup also when the mouse has led to a button by way of code, and presses no such button', async () => {
  const form = new (class extends FormPopup {
    isCloseAfterSubmit = false;
    template = () => '<button type="button">Remove</button><button type="button">Choose</button>';
  })().open();
  const [remove, choose] = form.$('button').toArray();
  choose?.addEventListener('click', hears('chosen'));
  // The pressed button disappears and code moves the focus to the other one, which the user hasn't
  // chosen.
  remove?.addEventListener('click', () => {
    remove.hidden = true;
    takeFocus(choose);
  });
  await page.getByRole('button', { name: 'Remove' }).click();
  await userEvent.keyboard('{Enter}{Enter}');
  // Choose has the focus, yet both presses submit, and "chosen" is missing from the list.
  expect([document.activeElement, ...heard]).toEqual([choose, 'form submitted', 'form submitted']);
});

test('a held Escape puts away one thing: neither what lies beneath, nor the question that it has just brought', async () => {
  inUsersTurn(() => void ask(yes).then((answer) => heard.push(`answer ${answer}`)));
  // Holds the key down so that it repeats six times before its release. Only the first press may
  // count.
  await userEvent.keyboard('{Escape>6/}');
  expect(heard).toEqual(['answer false']);

  // With text in the form, the first Escape brings up a question, and the repeats must not answer
  // it.
  await userEvent.type(document.getElementById('form-field') as HTMLElement, 'Launch');
  await userEvent.keyboard('{Escape>6/}');
  await expect.element(page.getByRole('dialog', { name: 'Close without saving?' })).toBeVisible();
});
