/*
 * Runs overlays and popovers in a real browser page and checks where their boxes end up, what
 * closes them and when they can be seen. The cases put an anchor, a panel or both at fixed pixels,
 * act by clicks, keys or calls, then read rectangles and computed styles. The expected numbers
 * follow from those fixed places. The stage gives each test its page and removes what was handed
 * to it.
 */
import { page, userEvent } from '@vitest/browser/context';
import $ from 'jquery';
import { describe, expect, test, vi } from 'vitest';
import { stageEachTest } from '../../testing';
import { BaseView } from '../view';
import { addRule, type OverlayPlacement, OverlayView, PopoverView } from '.';

const stage = stageEachTest();

/**
 * Replaces all that the page holds. The anchor spans 400 to 500 across and begins at 300, which
 * the popover cases count from.
 */
function addAnchor(): HTMLElement {
  stage.page.innerHTML = '<button style="position: fixed; left: 400px; top: 300px; width: 100px">Anchor</button>';
  return stage.page.firstElementChild as HTMLElement;
}

describe('an overlay', () => {
  // `placement` is spread last, so a case can replace the default bounds and left. The overlay is
  // also removed when the test ends, so `remove()` has to bear a second call.
  function openOverlay(placement: Partial<OverlayPlacement> = {}) {
    const panel = $('<p style="width: 120px; height: 80px">Panel</p>')[0] as HTMLElement;
    const overlay = new OverlayView({ $elContainer: panel, options: { bounds: { top: 300 }, left: 50, ...placement } });
    stage.onClose(() => overlay.remove());
    overlay.renderOverlay();
    return { overlay, panel };
  }

  test('stays for clicks on its panel and its key element, and goes for any other', async () => {
    const keyElem = addAnchor();
    const onAnchorClick = vi.fn();
    keyElem.addEventListener('click', onAnchorClick);
    const { panel } = openOverlay({ keyElem });
    await page.getByText('Panel').click();
    await page.getByText('Anchor').click();
    expect([panel.isConnected, onAnchorClick.mock.calls.length]).toEqual([true, 1]);

    // The point 10, 10 is outside both the panel, which begins at left 50, and the anchor at 400.
    await userEvent.click(document.documentElement, { position: { x: 10, y: 10 }, force: true });
    expect(panel.isConnected).toBe(false);
  });

  test('removes the one before it, which then leaves the Escape key alone', async () => {
    const first = openOverlay();
    const onRemove = vi.fn();
    first.overlay.on('remove', onRemove);
    const second = openOverlay();
    expect(onRemove).toHaveBeenCalledOnce();

    // A second removal of the first overlay must not take the Escape key from the one that is open
    // now.
    first.overlay.remove();
    await userEvent.keyboard('{Escape}');
    expect(second.panel.isConnected).toBe(false);
  });

  test('that opens upwards shows only once it ends at the anchor', async () => {
    const { panel } = openOverlay({ position: 'top', top: '5px' });
    expect(panel).not.toBeVisible();
    await expect.element(panel).toBeVisible();
    // The bottom is the bound plus the offset: 300 + 5 = 305.
    expect(panel.getBoundingClientRect()).toMatchObject({ left: 50, bottom: 305 });
  });

  test('near the corner moves into the window', () => {
    // Unmoved, the panel would reach 750 + 120 = 870 across and, opening downwards, 630 + 5 + 80 =
    // 715.
    const { panel } = openOverlay({ bounds: { top: 630 }, left: 750, top: '5px' });
    expect(panel.getBoundingClientRect()).toMatchObject({ right: 800, bottom: 650 });
  });
});

test('a popover sits above the right end of its anchor and shows once until it is hidden', () => {
  const anchor = addAnchor();
  const subview = Object.assign(new BaseView(), { onShow: vi.fn() });
  subview.$el.css({ width: 200, height: 150 });
  const popover = stage.show(new PopoverView({ subview, padding: 8 }), $('#popover-wrapper')[0]);
  expect(subview.el).not.toBeVisible();

  popover.show(anchor);
  // The second `show` must change nothing while the popover is open. The right end stays at 500 -
  // 8 = 492, though the anchor has moved to the left edge.
  anchor.style.left = '0';
  popover.show(anchor);
  expect(subview.el.getBoundingClientRect()).toMatchObject({ right: 492, bottom: 300 });
  expect(subview.onShow).toHaveBeenCalledOnce();

  popover.hide();
  expect(subview.el).not.toBeVisible();
});

test('a popover that is higher than the room above its anchor becomes as low', () => {
  const subview = Object.assign(new BaseView(), { onShow: vi.fn() });
  subview.$el.css({ width: 200, height: 350 });
  const popover = stage.show(new PopoverView({ subview }), $('#popover-wrapper')[0]);
  popover.show(addAnchor());
  // Only 300 pixels lie above the anchor, so the height shrinks from 350 to 300.
  expect(subview.el.getBoundingClientRect()).toMatchObject({ top: 0, bottom: 300 });
});

test('addRule styles a pseudo-element, and its latest rule wins', () => {
  const anchor = addAnchor();
  const style = stage.page.appendChild(document.createElement('style'));
  addRule('button::before', 'margin-top: 1px', style.sheet ?? undefined);
  // As an object, the rule takes camel case names and a bare `content`, which has to come out
  // quoted and escaped.
  addRule('button::before', { content: 'say "hi"', marginTop: '7px' }, style.sheet ?? undefined);
  expect(getComputedStyle(anchor, '::before')).toMatchObject({ content: '"say \\"hi\\""', marginTop: '7px' });
});
