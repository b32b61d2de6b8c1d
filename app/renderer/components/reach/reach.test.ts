import { page, userEvent } from '@vitest/browser/context';
import $ from 'jquery';
import { beforeEach, expect, test } from 'vitest';
import { ask } from '../../core/alerts';
import { stageEachTest } from '../../testing';
import { ContextMenuComponent, ContextMenuModel } from '../context-menu';
import { MODAL_TYPE, ModalsStore } from '../kit/modals';
import { OverlayView } from '../overlay';
import { BasePopupView } from '../popup';
import { View } from '../view';
import { type DialogSight, keepInReach } from '.';

const stage = stageEachTest();

const OPEN_LAYER = ':is(#main-modal, #context-menu-wrapper, #overlay-container) > *';

/** What the user has done, in order. */
let done: string[];
let sights: DialogSight[];
let part: HTMLElement;

@View({
  className: 'popup-layout',
  escapeEvent: 'form',
  enterSubmittedEvent: 'form',
  template: () => '<div class="popup"><input data-autofocus><button>Next</button></div>',
})
class FormPopup extends BasePopupView {
  cancel = () => void done.push('cancelled');
  submit = () => void done.push('submitted');
}

const press = (name: string) => page.getByRole('button', { name, exact: true }).click();
const field = () => document.querySelector<HTMLInputElement>('.popup input') as HTMLInputElement;

beforeEach(() => {
  done = [];
  sights = [];
  stage.page.innerHTML = `
    <section style="position: fixed; top: 10px; left: 500px; display: flex"><button>Mute</button><button>Leave</button></section>`;
  part = stage.page.querySelector('section') as HTMLElement;
  part.addEventListener('click', ({ target }) => done.push((target as Element).textContent ?? ''));
  stage.onClose(
    keepInReach({
      el: part,
      find: () => part,
      isAtEdge: () => part.offsetTop < 100,
      onDialogs: (sight) => void sights.push(sight),
    }),
  );
});

function openMenu(): void {
  const model = new ContextMenuModel({ items: [{ option: 'one', title: 'One' }], $targetEl: $(stage.page) });
  new ContextMenuComponent({ model }).open();
}

function openOverlay(): void {
  const overlay = new OverlayView({ $elContainer: $('<p>List</p>'), options: { bounds: { top: 300 }, left: 50 } });
  stage.onClose(() => overlay.remove());
  overlay.renderOverlay();
}

test.each([
  ['a form', () => new FormPopup().open()],
  ['a question', () => void ask({ title: 'Delete?', answers: [{ title: 'Yes' }] }).then((yes) => done.push(`${yes}`))],
  ['a modal of the kit', () => void ModalsStore.getState().openModal(MODAL_TYPE.CONFIRMATION)],
  ['a menu', openMenu],
  ['a list', openOverlay],
])('a click on what stays in reach gets through %s, and does nothing else', async (_name, open) => {
  open();
  await expect.poll(() => document.querySelector(OPEN_LAYER)).not.toBeNull();
  await press('Mute');
  expect(done).toEqual(['Mute']);
});

test('a form keeps its text and its caret at such a click; Tab leads there and back, Enter and Escape know whose they are', async () => {
  new FormPopup().open();
  await userEvent.keyboard('Half');
  await press('Mute');
  await userEvent.keyboard(' done');
  expect([field().value, done]).toEqual(['Half done', ['Mute']]);

  await userEvent.keyboard('{Tab}{Tab}{Tab}{Enter}');
  expect(done).toEqual(['Mute', 'Leave']);
  await userEvent.keyboard('{Tab}');
  expect(document.activeElement).toBe(field());
  await userEvent.keyboard('{Shift>}{Tab}{/Shift}{Escape}');
  // Of a text that has been written it asks first.
  await press('Close');
  await expect.poll(() => done).toEqual(['Mute', 'Leave', 'cancelled']);
});

test('whoever keeps a part in reach learns when a dialog needs its place, and dialogs make room below the upper edge', async () => {
  const form = new FormPopup().open();
  form.$('.popup').css({ width: 300, height: 3000 });
  await expect
    .poll(() => form.$('.popup')[0]?.getBoundingClientRect().top)
    .toBeGreaterThan(part.getBoundingClientRect().bottom);
  part.style.top = '300px';
  part.style.left = '300px';
  await expect.poll(() => sights.at(-1)).toBe('over');
  form.remove();
  await expect.poll(() => sights.at(-1)).toBe('none');
});
