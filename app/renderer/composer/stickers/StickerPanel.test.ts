/*
 * Drives the panel by pointer and keyboard in a browser page, against a local server. All tests
 * but the last set up a signed-in page with showButton, whose spies in parent record what was
 * chosen. Much of the panel's work ends later, after its lazy import, the server's answer or a
 * report of the observer, so such outcomes are polled, while those that must hold at once are
 * asserted directly.
 */
import { page, userEvent } from '@vitest/browser/context';
import { expect, test, vi } from 'vitest';
import { appStateManager } from '../../core/app-state';
import { stageWithServerEachTest } from '../../testing';
import { readRecent, saveRecent } from './recentItems';
import { StickerPanel } from './StickerPanel';

const stage = stageWithServerEachTest();
const panelSight = page.getByRole('dialog', { name: 'Emoji and stickers' });
const button = (name: string) => page.getByRole('button', { name, exact: true });
const recentEmoji = () => [...document.querySelectorAll('#tab-recent button')].map((item) => item.textContent);

async function showButton() {
  await stage.signIn();
  const opener = Object.assign(document.createElement('button'), { textContent: 'Open' });
  opener.style.cssText = 'position: fixed; right: 20px; bottom: 20px';
  stage.page.append(opener);
  const parent = { sendEmoji: vi.fn(), sendStickerMessage: vi.fn() };
  const panel = new StickerPanel({ parent, button: opener });
  stage.onClose(() => panel.remove());
  // The pointer may still rest where an earlier test left it, so it is moved off the button before
  // the test begins.
  await userEvent.unhover(opener);
  return { panel, parent, opener };
}

test('shows its loader until the packs have come, and asks again at each hover until then', async () => {
  const { opener } = await showButton();
  // The refusal meets only the first request. The next hover asks again and gets the packs, and
  // the one after that finds them fetched, which makes two requests in all.
  await stage.server.knobs.answerWith({ path: '/stickers', status: 500 });
  await userEvent.hover(opener);
  await expect.element(panelSight).toHaveClass('stickers__loading');
  await expect.poll(() => stage.server.requests('/stickers')).toHaveLength(1);

  for (const _again of [1, 2]) {
    await userEvent.unhover(opener);
    await userEvent.hover(opener);
    await expect.element(button('😀')).toBeVisible();
  }
  expect(await stage.server.requests('/stickers')).toHaveLength(2);
  await userEvent.unhover(opener);
  await expect.poll(() => panelSight.query()).toBeNull();
});

test('stays closed when its button comes to lie under a resting pointer', async () => {
  const { opener } = await showButton();
  // A clone carries no listeners, so the pointer can come to rest on it without the panel hearing
  // of it. Putting the real button in its place then causes a mouseenter with no movement.
  const earlier = opener.cloneNode(true) as HTMLElement;
  opener.replaceWith(earlier);
  await userEvent.hover(earlier);

  const entered = vi.fn();
  opener.addEventListener('mouseenter', entered);
  earlier.replaceWith(opener);
  // The engine looks at what lies under a resting pointer after a layout, and a busy one may miss the first.
  const isEntered = () => {
    // Switching between no margin and 1px changes the layout at each poll.
    opener.style.marginTop = opener.style.marginTop ? '' : '1px';
    return entered.mock.calls.length > 0;
  };
  await expect.poll(isEntered).toBe(true);
  expect(opener.ariaExpanded).toBeNull();
  // A small movement within the button is what opens the panel. Its aria-expanded is set before
  // the first await in open, so no poll is needed.
  await userEvent.hover(opener, { position: { x: 2, y: 2 } });
  expect(opener.ariaExpanded).toBe('true');
});

test('has a thumbs-up and flags, hides the emoji of version 12, and draws a section only when it comes near', async () => {
  const { panel, parent } = await showButton();
  await panel.open();
  await button('👍').click();
  expect(parent.sendEmoji.mock.calls).toEqual([['👍']]);
  expect(document.querySelector('[title="yawning face"]')).toBeNull();
  // The flags lie far below the first section, so their items are not drawn yet.
  expect(button('🏁').query()).toBeNull();

  await button('Flags').click();
  await expect.element(button('🏁')).toBeVisible();
  // Scrolling without a click must also move the selected tab, which happens once the scroll
  // events have paused.
  document.querySelector('#tab-foodDrink')?.scrollIntoView();
  await expect.element(button('Food and drink')).toHaveClass('stickers-tab--selected');
});

test('what was used joins the recent items at the next opening', async () => {
  const { panel, parent } = await showButton();
  await panel.open();
  await button('😀').click();
  await page.getByRole('tab', { name: 'Stickers' }).click();
  await button('Sticker 2').first().click();
  expect(parent.sendStickerMessage.mock.calls).toEqual([['/stickers/Sunny/laughing']]);
  // Both choices are stored already, yet nothing is redrawn under the pointer. The lower-case name
  // is that of the sticker tab, since an exact match tells it from the Recent of the emoji.
  expect([recentEmoji(), button('recent').query()]).toEqual([[], null]);

  panel.close({ fades: false });
  await panel.open();
  const icon = button('recent').element().querySelector('img');
  expect(icon?.src).toBe(`${stage.server.address}/assets/images/recent-sticker.svg`);
  // A width above zero proves that the picture has really loaded, and not only that its address is
  // right.
  await expect.poll(() => icon?.naturalWidth).toBeGreaterThan(0);

  panel.setStickersDisabled(true);
  // Disabling the stickers brings back the emoji page, whose recent section is filled only when
  // the observer reports it.
  await expect.poll(recentEmoji).toEqual(['😀']);
  await expect.element(page.getByRole('tab', { name: 'Stickers' })).toBeDisabled();
});

test('works by keyboard, and Escape closes it and gives the focus back', async () => {
  const { parent, opener } = await showButton();
  opener.focus();
  // Enter on a button makes a click whose detail is 0, by which the panel knows to take the focus.
  await userEvent.keyboard('{Enter}');
  await expect.element(button('😀')).toHaveFocus();
  await userEvent.keyboard('{ArrowRight}{Enter}');
  expect(parent.sendEmoji.mock.calls).toEqual([['😃']]);
  appStateManager.handleKeyPressed(new KeyboardEvent('keydown', { keyCode: 27 }));
  expect([document.activeElement, panelSight.query()]).toEqual([opener, null]);
});

test('a sticker under a resting pointer is enlarged inside the panel', async () => {
  const { panel } = await showButton();
  await panel.open();
  await page.getByRole('tab', { name: 'Stickers' }).click();
  await button('Sticker 4').first().hover();
  const preview = document.querySelector('.stickers__preview') as HTMLImageElement;
  await expect.element(preview).toBeVisible();
  expect(preview.src).toContain('/stickers/Sunny/winking');
  // Sticker 4 ends the first row of four, so the picture has to go to its left to stay inside.
  expect(preview.getBoundingClientRect().right).toBeLessThan(panelSight.element().getBoundingClientRect().right);
  await page.getByRole('tab', { name: 'Emoji' }).hover();
  await expect.element(preview).not.toBeVisible();
});

test('stays shut while its button is disabled, and when it is removed while it loads', async () => {
  const { panel, opener } = await showButton();
  opener.disabled = true;
  await panel.open();
  opener.disabled = false;
  const opening = panel.open();
  // Removal aborts the opening that still waits for its import, so open returns before it builds a
  // view.
  panel.remove();
  await opening;
  expect(document.querySelector('.stickers')).toBeNull();
});

test('the recent items are twenty for each user, keep their places and outlive damage', async () => {
  const { user } = await stage.signIn();
  // Only the last entry is usable: the text 0 is not empty, so it counts as a value.
  localStorage.setItem(`recent-emoji-${user._id}`, '[null, 7, {"emoji": {}}, {"emoji": "0"}]');
  for (const emoji of ['1', '0', '2']) saveRecent(emoji, 'emoji');
  expect(readRecent('emoji')).toEqual(['2', '1', '0']);
  // Eighteen more make 21 with the three before. The oldest, 0, drops out, and 2 and 1 end the
  // list.
  for (let number = 3; number <= 20; number++) saveRecent(String(number), 'emoji');
  expect(readRecent('emoji').slice(-2)).toEqual(['2', '1']);

  await stage.signIn(stage.server.accounts[1]);
  expect(readRecent('emoji')).toEqual([]);
});
