import { page, userEvent } from '@vitest/browser/context';
import { type ReactNode, useState } from 'react';
import { expect, test, vi } from 'vitest';
import { appStateManager } from '../../../core/app-state';
import { channel } from '../../../core/bus';
import { stageEachTest } from '../../../testing';
import { settle } from '../samples/testing';
import { DialogDrawer, Modal, Tabs } from '.';

const stage = stageEachTest();
const button = (name: string) => page.getByRole('button', { name, exact: true });
const find = (selector: string) => document.querySelector(selector) as HTMLElement;

const mouse = (target: Element, type: string, clientX = 0) =>
  target.dispatchEvent(new MouseEvent(type, { bubbles: true, cancelable: true, clientX, detail: 1 }));

function Opener({ name, children }: { name: string; children?: ReactNode }) {
  const [isOpen, setOpen] = useState(false);
  return (
    <>
      <button type="button" onClick={() => setOpen(true)}>
        {name}
      </button>
      <Modal isOpen={isOpen} onClose={() => setOpen(false)}>
        <Modal.Header>{name}</Modal.Header>
        {children}
      </Modal>
    </>
  );
}

test('a modal keeps Tab inside and gives the focus back, also when a field took it first', async () => {
  stage.render(
    <Opener name="Open">
      {/* biome-ignore lint/a11y/noAutofocus: the case under test */}
      <input autoFocus />
      <input />
    </Opener>,
  );
  await expect.element(button('Open')).toBeVisible();
  (button('Open').element() as HTMLElement).focus();
  await userEvent.keyboard('{Enter}');
  const dialog = page.getByRole('dialog', { name: 'Open' }).element();
  for (let press = 0; press < 20; press++) {
    await userEvent.tab({ shift: press > 14 });
    expect(dialog.contains(document.activeElement)).toBe(true);
  }
  await userEvent.keyboard('{Escape}');
  expect(button('Open').element()).toHaveFocus();
});

test('Escape closes one modal after the other, and neither key reaches what lies beneath before that', async () => {
  const beneath = vi.fn();
  appStateManager.addEscapedEvent('chat');
  appStateManager.addEnterSubmittedEvent('chat');
  channel('app-channel').on('escape.chat enter.chat', beneath);
  stage.render(
    <Opener name="Outer">
      <Opener name="Inner" />
    </Opener>,
  );
  await button('Outer').click();
  await userEvent.keyboard('{Tab}{Enter}');
  await expect.element(page.getByRole('dialog', { name: 'Inner' })).toBeVisible();

  await userEvent.keyboard('{Escape}');
  expect(page.getByRole('dialog').elements()).toEqual([page.getByRole('dialog', { name: 'Outer' }).element()]);
  await userEvent.keyboard('{Escape}');
  expect([page.getByRole('dialog').elements(), beneath.mock.calls]).toEqual([[], []]);
  await userEvent.keyboard('{Escape}');
  expect(beneath).toHaveBeenCalledOnce();
});

test('a modal whose owner keeps it open hears Escape again', async () => {
  const onClose = vi.fn();
  await settle(() => stage.render(<Modal isOpen onClose={onClose} />));
  await userEvent.keyboard('{Escape}{Escape}');
  expect(onClose).toHaveBeenCalledTimes(2);
});

test.each([
  ['overlay', 'overlay', 1],
  ['dialog', 'overlay', 0],
  ['overlay', 'dialog', 0],
])('a press from the %s to the %s closes the modal %i times', async (from, to, times) => {
  const onClose = vi.fn();
  await settle(() => stage.render(<Modal isOpen onClose={onClose} />));
  mouse(find(`.modal__${from}`), 'mousedown');
  mouse(find(`.modal__${to}`), 'mouseup');
  mouse(find('.modal__overlay'), 'mouseup');
  expect(onClose).toHaveBeenCalledTimes(times);
});

async function showTabs() {
  const onChange = vi.fn();
  const items = ['a', 'b"', 'c', 'd', 'e', 'f'].map((key) => ({ key, label: key }));
  await settle(() =>
    stage.render(
      <Tabs items={items} activeKey="a" tabsCount={2.5} onChange={onChange} style={{ width: 250, marginLeft: 30 }} />,
    ),
  );
  return { onChange, strip: find('[role="tablist"]'), second: page.getByRole('tab').elements()[1] as Element };
}

test.each([
  [5, [['b"']], 100],
  [6, [], 6],
])('a drag of %i px over the tabs selects %j and scrolls to %i', async (distance, selected, scrolled) => {
  const { onChange, strip, second } = await showTabs();
  mouse(second, 'mousedown', 150);
  for (const type of ['mousemove', 'mouseup', 'click']) mouse(second, type, 150 - distance);
  expect(onChange.mock.calls).toEqual(selected);
  await expect.poll(() => strip.scrollLeft).toBe(scrolled);
});

test('tabs scroll by the wheel and are chosen by keyboard', async () => {
  const { onChange, strip } = await showTabs();
  strip.dispatchEvent(new WheelEvent('wheel', { bubbles: true, deltaY: 100 }));
  expect(strip.scrollLeft).toBe(15);
  find('[role="tab"][tabindex="0"]').focus();
  await userEvent.keyboard('{ArrowRight}{ArrowRight}{Enter}');
  expect(onChange.mock.calls).toEqual([['c']]);
});

function DrawerOwner() {
  const [isVisible, setVisible] = useState(true);
  return (
    <>
      <button type="button" id="toggle" onClick={() => setVisible(!isVisible)} />
      <DialogDrawer isVisible={isVisible} title="Pinned" onGoBack={() => setVisible(false)}>
        <p />
      </DialogDrawer>
    </>
  );
}

test('a drawer leaves only when its own slide-out ends, and can be called back before that', async () => {
  await settle(() => stage.render(<DrawerOwner />));
  const drawer = find('section');

  drawer.style.animationPlayState = 'paused';
  await settle(() => find('#toggle').click());
  await settle(() => find('section p').dispatchEvent(new AnimationEvent('animationend', { bubbles: true })));
  await settle(() => find('#toggle').click());
  drawer.style.animationPlayState = '';
  await Promise.all(drawer.getAnimations().map((animation) => animation.finished));
  expect(drawer.isConnected).toBe(true);

  await button('Back').click();
  await expect.poll(() => drawer.isConnected).toBe(false);
});
