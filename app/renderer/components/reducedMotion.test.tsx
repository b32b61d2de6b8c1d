import { cdp, page } from '@vitest/browser/context';
import $ from 'jquery';
import { useState } from 'react';
import { expect, onTestFinished, test } from 'vitest';
import { stageEachTest } from '../testing';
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
