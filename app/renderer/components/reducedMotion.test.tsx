import { cdp, page, userEvent } from '@vitest/browser/context';
import $ from 'jquery';
import { useState } from 'react';
import { expect, onTestFinished, test } from 'vitest';
import { ask } from '../core/alerts';
import { inUsersTurn, stageEachTest } from '../testing';
import { DialogDrawer, Icon, Skeleton } from './kit';
import { settle } from './kit/samples/testing';

const stage = stageEachTest();
const runningAnimations = () => stage.page.getAnimations({ subtree: true }).length;

function wishForMotion(value: 'reduce' | 'no-preference') {
  const session = cdp() as { send(method: string, parameters: object): Promise<unknown> };
  return session.send('Emulation.setEmulatedMedia', { features: [{ name: 'prefers-reduced-motion', value }] });
}

function Drawer() {
  const [isVisible, setVisible] = useState(true);
  return <DialogDrawer title="Pinned" isVisible={isVisible} onGoBack={() => setVisible(false)} />;
}

test('a wish for less motion stills loaders and fades, and a drawer still leaves', async () => {
  onTestFinished(async () => void (await wishForMotion('no-preference')));
  await settle(() => stage.render([<Icon.Loader key="loader" />, <Skeleton.Line key="line" />]));
  expect(runningAnimations()).toBe(3);

  await wishForMotion('reduce');

  await expect.poll(runningAnimations).toBe(0);
  // The page hears of the change with its next frame.
  await new Promise((drawn) => requestAnimationFrame(() => requestAnimationFrame(drawn)));
  expect($('<p>').appendTo(stage.page).fadeOut(60_000).css('display')).toBe('none');

  await settle(() => stage.render(<Drawer />));
  await page.getByRole('button', { name: 'Back' }).click();
  await expect.element(page.getByText('Pinned')).not.toBeInTheDocument();
});

test('with a wish for less motion, what is set to a new size has it at once', async () => {
  onTestFinished(async () => void (await wishForMotion('no-preference')));
  const box = $('<div>').css('height', 100).appendTo(stage.page);
  await wishForMotion('reduce');
  await expect.poll(() => matchMedia('(prefers-reduced-motion: reduce)').matches).toBe(true);
  expect(box.height()).toBe(100);

  expect(box.css('height', 300).height()).toBe(300);
});

test('with a wish for less motion, too, a question hears no Enter before anybody can have read it', async () => {
  const sheets = document.adoptedStyleSheets;
  onTestFinished(async () => {
    document.adoptedStyleSheets = sheets;
    await wishForMotion('no-preference');
  });
  document.adoptedStyleSheets = [];
  await wishForMotion('reduce');
  await expect.poll(() => matchMedia('(prefers-reduced-motion: reduce)').matches).toBe(true);

  const answer = inUsersTurn(() => ask({ title: 'Delete?', answers: [{ title: 'Yes' }] }));
  const dialog = page.getByRole('dialog', { name: 'Delete?' });
  const animations = document.querySelector('[aria-modal]')?.getAnimations() ?? [];
  // However slow the machine is, the key comes at once.
  for (const each of animations) Object.assign(each, { playbackRate: 0.001, currentTime: 200 });
  await userEvent.keyboard('{Enter}');
  await expect.element(dialog).toBeVisible();

  for (const each of animations) Object.assign(each, { playbackRate: 1, currentTime: 300 });
  await userEvent.keyboard('{Shift}{Enter}');
  await expect(answer).resolves.toBe(true);
});
