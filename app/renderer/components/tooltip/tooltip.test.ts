/*
 * Checks where a tooltip is placed, how an opened one behaves over time, and when the hover kind
 * comes and goes. The placement cases pass plain rectangles and sizes to a function, while the
 * later groups put real targets on the stage page and look at what the browser lays out. Each test
 * starts on a fake clock, so time passes when the test advances it and limits can be checked to
 * the millisecond.
 */
import $ from 'jquery';
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { stageEachTest } from '../../testing';
import { hoverTooltips, type TooltipAttributes, TooltipComponent, TooltipModel } from '.';
import { placeTooltip } from './placeTooltip';

const stage = stageEachTest();
beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

/**
 * Fixed positioning makes left and top viewport coordinates, and the 40 by 24 box matches the
 * rectangles of the placement cases, so the same sums apply.
 */
const addTarget = (top = 300) =>
  $('<button>Target</button>').css({ position: 'fixed', left: 300, top, width: 40, height: 24 }).appendTo(stage.page);

// A row gives the wanted side, the target's corner, the tooltip's size and the fields to expect. A
// tooltip 90 high above a target at 300 starts at 300 - 90 - 5 = 205, and below one at 60 it
// starts at 60 + 24 + 5 = 89. Sideways the gap is 10: 750 - 100 - 10 = 640. At an edge the box is
// pushed in: the centred left of 750 + 20 - 100 = 670 becomes 800 - 200 = 600.
test.each([
  ['above', 'top', [300, 300], [100, 20], { top: 271, left: 270, side: 'top' }],
  ['below when there is no room above', 'top', [300, 20], [100, 20], { top: 49, side: 'bottom' }],
  ['clear of the target when it is tall', 'top', [300, 300], [100, 90], { top: 205, side: 'top' }],
  ['below when it is too tall for above', 'top', [300, 60], [100, 90], { top: 89, side: 'bottom' }],
  ['above when it is too tall for below', 'bottom', [300, 580], [100, 90], { top: 485, side: 'top' }],
  ['inside the right edge', 'bottom', [750, 300], [200, 20], { top: 329, left: 600 }],
  ['on the left at the right edge', 'right', [750, 300], [100, 20], { top: 302, left: 640, side: 'left' }],
  ['on the right at the left edge', 'left', [20, 300], [100, 20], { left: 70, side: 'right' }],
  ['inside the bottom edge', 'right', [300, 620], [100, 90], { top: 560, left: 350 }],
  ['above when neither side has room', 'right', [380, 300], [500, 20], { top: 271, left: 150, side: 'top' }],
  ['in the middle', 'center', [0, 0], [100, 20], { top: 315, left: 350 }],
] as const)('a tooltip stands %s', (_case, position, [x, y], [width, height], expected) => {
  const layout = { target: new DOMRect(x, y, 40, 24), size: { width, height }, viewport: { width: 800, height: 650 } };
  // Fields that a row leaves out are not compared. The centred row does not depend on its target:
  // (800 - 100) / 2 = 350 and (650 - 20) / 2 = 315.
  expect(placeTooltip({ ...layout, position })).toMatchObject(expected);
});

test('a tooltip does not hide behind the title bar', () => {
  // Above the target the box would start at 40 - 20 - 9 = 11, which is inside the viewport but
  // within the 32 pixels that contentTop reserves, so the side has to flip.
  const layout = { size: { width: 100, height: 20 }, viewport: { width: 800, height: 650 }, contentTop: 32 };
  expect(placeTooltip({ ...layout, position: 'top', target: new DOMRect(300, 40, 40, 24) }).side).toBe('bottom');
});

describe('an info tooltip', () => {
  function openTooltip(attributes: Partial<TooltipAttributes>): TooltipComponent {
    const tooltip = new TooltipComponent({ model: new TooltipModel({ text: 'Copied', ...attributes }) }).open();
    // A permanent tooltip does not leave by itself, so the stage takes it away before it can
    // disturb the next test.
    stage.onClose(() => tooltip.remove());
    return tooltip;
  }

  test.each([
    [{ timeout: 2000 }, false],
    [{ timeout: 2000, isPermanent: true }, true],
  ])('with %j is there after its time: %s', (attributes, isThere) => {
    const tooltip = openTooltip(attributes);
    // One millisecond short of the limit, then exactly on it. The second row shows that
    // isPermanent outweighs a timeout given beside it.
    vi.advanceTimersByTime(1999);
    expect(tooltip.el.isConnected).toBe(true);
    vi.advanceTimersByTime(1);
    expect(tooltip.el.isConnected).toBe(isThere);
  });

  test('flips, and flips back when a resize makes room', () => {
    const $targetEl = addTarget(20);
    const tooltip = openTooltip({ $targetEl, position: 'top' });
    // Runs what is due at once without moving the clock. The resize below has no such step, so the
    // new place must be set by the time dispatchEvent returns.
    vi.advanceTimersByTime(0);
    expect([tooltip.el.className, tooltip.el.offsetTop]).toEqual([expect.stringMatching(/--bottom$/), 49]);

    $targetEl.css('top', 300);
    window.dispatchEvent(new Event('resize'));
    expect(tooltip.el.className).toMatch(/--gray info-tooltip-wrapper--top$/);
    expect(tooltip.el.getBoundingClientRect().bottom).toBeCloseTo(295, 0);
  });

  test('hides, shows again and closes', () => {
    const tooltip = openTooltip({});
    // Hiding leaves the element in the document, whereas handleClose takes it out, hence the two
    // kinds of check.
    tooltip.toggleTooltip(0);
    expect(tooltip.el.checkVisibility()).toBe(false);
    tooltip.toggleTooltip();
    // With visibilityProperty the check also fails for an element hidden through CSS visibility,
    // which it would otherwise overlook.
    expect(tooltip.el.checkVisibility({ visibilityProperty: true })).toBe(true);
    tooltip.handleClose();
    expect(tooltip.el.isConnected).toBe(false);
  });
});

describe('a hover tooltip', () => {
  beforeEach(() => hoverTooltips.enable());

  const shown = () => document.querySelector('[role="tooltip"]');
  const point = (element?: Element) => element?.dispatchEvent(new MouseEvent('mouseover', { bubbles: true }));

  // Proves that nothing comes a millisecond early and stops exactly at the full second, leaving
  // the caller to check what is shown. The title holds markup so that a test can tell plain text
  // from parsed HTML.
  function restOn($target: JQuery): void {
    point($target.attr('data-melbo-title', '<b>Mute</b>')[0]);
    vi.advanceTimersByTime(999);
    expect(shown()).toBeNull();
    vi.advanceTimersByTime(1);
  }

  test.each([
    [300, 'tooltip-melbo-arrow-up'],
    [610, 'tooltip-melbo-arrow-down'],
  ])('of an element at %i px comes after a second, as text, with %s', (top, arrow) => {
    // The warning modifier is set on the target and expected on the tooltip. A target at 610 ends
    // at 634, which leaves just 16 pixels down to 650.
    restOn(addTarget(top).addClass('icon tooltip-melbo--warning'));
    expect(shown()?.textContent).toBe('<b>Mute</b>');
    expect(shown()).toHaveClass(arrow, 'tooltip-melbo--warning');
    expect(shown()?.getBoundingClientRect().bottom).toBeLessThanOrEqual(650);
  });

  test('of an outside link tells a keyboard user, too, where it leads', () => {
    // In a URL, what stands before the @ is user information and the host follows it, so the
    // expected text leaves that part out.
    const [link] = $('<a target="_blank" href="https://good.example@example.com/a">here</a>').appendTo(stage.page);
    // Focus set by a script need not count as keyboard focus; focusVisible asks for it.
    link?.focus({ focusVisible: true } as FocusOptions);
    vi.advanceTimersByTime(1000);
    expect(shown()?.textContent).toBe('https://example.com/a');
    expect(link).toHaveAccessibleDescription('https://example.com/a');
  });

  test.each([
    ['the pointer moves on', () => point(stage.page)],
    ['its element is redrawn away', () => stage.page.replaceChildren()],
    ['tooltips are switched off', () => hoverTooltips.disable()],
  ])('goes when %s', async (_case, leave) => {
    restOn(addTarget());
    // The fake clock has served its purpose in restOn; the frames and the polling below need one
    // that runs.
    vi.useRealTimers();
    // The inner callback runs one frame after the outer, so a frame passes with the tooltip in
    // place before anything leaves.
    await new Promise((resolve) => requestAnimationFrame(() => requestAnimationFrame(resolve)));
    leave();
    await expect.poll(shown).toBeNull();
  });
});
