import { page, userEvent } from '@vitest/browser/context';
import { afterEach, describe, expect, test, vi } from 'vitest';
import { injector } from '../../core/injector';
import { stageEachTest, visibleLines } from '../../testing';
import { BaseView, View } from '../view';
import {
  avatarCropperPopupTemplate,
  BasePopupView,
  type ConfirmModalOptions,
  ConfirmModalView,
  GroupButtonsView,
} from '.';

const stage = stageEachTest();
afterEach(() => void vi.useRealTimers());

@View({
  className: 'popup-layout',
  escapeEvent: 'form',
  enterSubmittedEvent: 'form',
  template: () => '<div class="popup"><h2 class="popup__title">Form</h2><input><button>Save</button></div>',
})
class FormPopup extends BasePopupView {}

function open<Popup extends FormPopup | ConfirmModalView>(popup: Popup): Popup {
  stage.onClose(() => popup.remove());
  return popup.open() as Popup;
}

const confirm = (options: ConfirmModalOptions = {}) => open(new ConfirmModalView({ title: 'Delete?', ...options }));
const areOpen = (...popups: { el: Element }[]) => popups.map((popup) => popup.el.isConnected);
const button = (name: string) => page.getByRole('button', { name });
const press = (key: string) => userEvent.keyboard(`{${key}}`);

describe('Escape', () => {
  test('closes the top popup, then the one beneath', async () => {
    const [form, question] = [open(new FormPopup()), confirm()];
    await press('Escape');
    expect(areOpen(form, question)).toEqual([true, false]);
    await press('Escape');
    expect(areOpen(form)).toEqual([false]);
  });

  test('closes two confirmations one after the other, and leaves no name behind', async () => {
    const [form, ...questions] = [open(new FormPopup()), confirm(), confirm()];
    await press('Escape');
    expect(areOpen(form, ...questions)).toEqual([true, true, false]);
    await press('Escape');
    await press('Escape');
    expect(areOpen(form, ...questions)).toEqual([false, false, false]);
  });

  test('still reaches a confirmation after an alert over it has gone', async () => {
    const [form, question] = [open(new FormPopup()), confirm()];
    confirm({ isAlert: true }).remove();
    await press('Escape');
    expect(areOpen(form, question)).toEqual([true, false]);
  });

  test('keeps to the order on screen when a form lies between confirmation and alert', async () => {
    const [question, form] = [confirm(), open(new FormPopup())];
    confirm({ isAlert: true }).remove();
    await press('Escape');
    expect(areOpen(question, form)).toEqual([true, false]);
  });

  test('is ignored by a popup that is not modal', async () => {
    const panel = open(new FormPopup({ className: 'panel' }));
    await press('Escape');
    expect(areOpen(panel)).toEqual([true]);
  });
});

test('a double click on its button reaches nothing beneath', async () => {
  const reached = vi.fn();
  const beneath = Object.assign(document.createElement('div'), { onmousedown: reached, onclick: reached });
  beneath.style.cssText = 'position: fixed; inset: 0';
  document.body.append(beneath);
  stage.onClose(() => beneath.remove());

  const question = confirm({ cancelBtn: 'No' });
  await button('No').dblClick();
  expect([areOpen(question), reached.mock.calls]).toEqual([[false], []]);
  await userEvent.dblClick(beneath);
  expect(reached).toHaveBeenCalledTimes(4);
});

describe('the backdrop', () => {
  test('closes only its own popup', async () => {
    const [form, alert] = [open(new FormPopup()), confirm()];
    const clickBeside = () => userEvent.click(document.documentElement, { position: { x: 10, y: 10 }, force: true });
    await clickBeside();
    expect(areOpen(form, alert)).toEqual([true, false]);
    await clickBeside();
    expect(areOpen(form)).toEqual([false]);
  });

  test('stays when a double click has opened the popup', async () => {
    const opened: ConfirmModalView[] = [];
    const onclick = () => opened.length > 0 || opened.push(confirm());
    const opener = Object.assign(document.createElement('button'), { textContent: 'Ask', onclick });
    document.body.prepend(opener);
    stage.onClose(() => opener.remove());
    await button('Ask').dblClick();
    expect(areOpen(...opened)).toEqual([true]);
  });

  test('ignores a selection that is dragged out of the popup', () => {
    const question = confirm();
    question.$('.popup__title')[0]?.dispatchEvent(new MouseEvent('mousedown', { bubbles: true }));
    question.el.dispatchEvent(new MouseEvent('mouseup', { bubbles: true }));
    expect(areOpen(question)).toEqual([true]);
  });
});

describe('Enter', () => {
  test('runs the first action, while a click runs its own', async () => {
    const ran: string[] = [];
    const submits = ['Mine', 'Everyone'].map((title) => ({ title, action: () => ran.push(title) }));
    confirm({ submits });
    await press('Enter');
    confirm({ submits });
    await button('Everyone').click();
    expect(ran).toEqual(['Mine', 'Everyone']);
  });

  test('does nothing while the button is disabled, and works once it is enabled', async () => {
    const action = vi.fn();
    const form = open(new FormPopup());
    const question = confirm({ submits: [{ title: 'Delete', action, isBtnDisabled: true }] });
    await press('Enter');
    await press('Enter');
    expect([...areOpen(form, question), action.mock.calls]).toEqual([true, true, []]);

    question.handleBtnDisabled(false);
    await press('Enter');
    expect(action).toHaveBeenCalledOnce();
  });

  test('on Cancel cancels', async () => {
    const [action, cancel] = [vi.fn(), vi.fn()];
    confirm({ submits: [{ title: 'Delete', action }], cancelBtn: 'Cancel', cancel });
    await userEvent.tab();
    await press('Enter');
    expect([action.mock.calls.length, cancel.mock.calls.length]).toEqual([0, 1]);
  });

  test('closes a notice as its one button does', async () => {
    const cancel = vi.fn();
    const notice = confirm({ cancelBtn: 'Close', cancel });
    await press('Enter');
    expect([...areOpen(notice), cancel.mock.calls.length]).toEqual([false, 1]);
  });

  test('on an alert does not confirm the question beneath it, pressed twice neither', async () => {
    const action = vi.fn();
    // However slow the machine is, the second press comes at once.
    vi.spyOn(Event.prototype, 'timeStamp', 'get').mockReturnValue(performance.now());
    const [question, alert] = [confirm({ submits: [{ title: 'Delete', action }] }), confirm()];
    await press('Enter');
    expect([...areOpen(question, alert), action.mock.calls]).toEqual([true, false, []]);
    await press('Enter');
    expect(action).not.toHaveBeenCalled();
    // Any other key tells a new press from the second half of a double one.
    await userEvent.keyboard('{Shift}{Enter}');
    expect(action).toHaveBeenCalledOnce();
  });

  test('is heard again by a popup that stayed', async () => {
    const action = vi.fn();
    const question = confirm({ submits: [{ title: 'Retry', action }], isCloseAfterSubmit: false });
    await press('Enter');
    await button('Retry').click();
    await press('Enter');
    expect([...areOpen(question), action.mock.calls.length]).toEqual([true, 3]);
  });
});

test('a dialog holds the focus and gives it back to its opener', async () => {
  stage.page.innerHTML = '<button>Opener</button><button>Other</button>';
  (button('Opener').element() as HTMLElement).focus();
  const form = open(new FormPopup());
  await expect.element(page.getByRole('dialog', { name: 'Form' })).toHaveFocus();
  for (let presses = 0; presses < 20; presses++) {
    await userEvent.tab({ shift: presses > 12 });
    expect(form.el.contains(document.activeElement)).toBe(true);
  }
  await press('Escape');
  await expect.element(button('Opener')).toHaveFocus();
});

describe('a confirmation', () => {
  test('shows markup as text', () => {
    const markup = '<img src=x onerror=alert(1)>';
    const question = confirm({ title: markup, message: markup });
    question.handleChangeData({ subtitle: markup, infoMessage: markup });
    expect(question.$('img')).toHaveLength(0);
    expect(question.$('.popup__title, .popup__subtitle, .popup__message').text()).toBe(markup.repeat(3));
  });

  test.each([
    [false, 0],
    [undefined, 1],
  ])('whose beforeSubmit gives %s runs its action %i times', async (answer, times) => {
    const action = vi.fn();
    const question = confirm({ submits: [{ title: 'Go', action }], beforeSubmit: () => answer });
    await button('Go').click();
    expect([action.mock.calls.length, ...areOpen(question)]).toEqual([times, times === 0]);
  });

  test('as an alert cancels itself after five seconds, unless it has gone before', () => {
    vi.useFakeTimers();
    const ran: string[] = [];
    confirm({ isAlert: true, duration: 0, beforeCancel: () => ran.push('before'), cancel: () => ran.push('cancel') });
    confirm({ isAlert: true, cancel: () => ran.push('removed') }).remove();
    vi.advanceTimersByTime(4999);
    expect(ran).toEqual([]);
    vi.advanceTimersByTime(1);
    expect(ran).toEqual(['before', 'cancel']);
  });

  test('changes in place, and reveals a detail on request', async () => {
    const question = confirm({ submits: [{ title: 'One' }, { title: 'Two' }] });
    question.handleChangeData({ title: '', submits: ['First'], cancelBtn: 'Back', infoMessage: 'Code 42' });
    expect(visibleLines(question.el)).toEqual(['Delete?', 'More details', 'Back', 'First', 'Two']);

    question.handleChangeData({ isSubmitsHidden: true });
    await button('More details').click();
    expect(visibleLines(question.el)).toEqual(['Delete?', 'Code 42', 'Back']);
  });

  test('shows a view inside at the asked width, and removes it with itself', () => {
    const content = new BaseView();
    const onRemove = vi.fn();
    content.on('remove', onRemove);
    const question = confirm({ subview: { template: content }, maxWidth: 438 });
    expect([content.el.isConnected, question.$('.popup--confirmation').outerWidth()]).toEqual([true, 438]);
    question.remove();
    expect(onRemove).toHaveBeenCalledOnce();
  });

  test('from the dialog service speaks the language of the page and can be closed', async () => {
    const notice = injector.get('dialog.service').info({ title: 'error', message: 'something-went-wrong' });
    await page.getByRole('dialog', { name: 'Error' }).getByRole('button', { name: 'Close' }).click();
    expect(areOpen(notice)).toEqual([false]);
  });
});

test('the button group submits only while enabled', async () => {
  const onSubmit = vi.fn();
  const text = { close: 'Cancel', submit: 'Add' };
  const group = stage.show(
    new GroupButtonsView({ text, classes: { group: 'popup__buttons' }, disabled: true, onSubmit }),
  );
  expect(group.el.className).toBe('buttons-group popup__buttons');
  await expect.element(button('Add')).toBeDisabled();

  group.toggleDisableProp();
  await button('Add').click();
  expect(onSubmit).toHaveBeenCalledOnce();
});

test('the cropper starts hidden, with the picture from the server', () => {
  stage.page.innerHTML = avatarCropperPopupTemplate({ avatar: { picture: { nameOnServer: 'a.png' } } });
  expect(document.getElementById('popup-layout-cropper')?.checkVisibility()).toBe(false);
  expect(document.getElementById('avatar')?.getAttribute('src')).toBe('http://127.0.0.1:9/api/v2/a.png');
});
