/*
 * Checks the menu in two layers. The placement functions are pure, so they get plain boxes and are
 * compared with exact pixels. The component runs in a real browser page: `openMenu` puts a focused
 * button on the stage, opens a menu for it and waits until the list is placed, after which the
 * tests act by mouse and keyboard and look at positions, focus and the order of callbacks. Menus
 * are taken down through the stage, even if a test has closed them before.
 */
import { page, userEvent } from '@vitest/browser/context';
import $ from 'jquery';
import { describe, expect, test, vi } from 'vitest';
import { tell } from '../../core/alerts';
import { inUsersTurn, stageEachTest } from '../../testing';
import { ContextMenuComponent, type ContextMenuItem, ContextMenuModel, type MenuSubviewProps, pointerOf } from '.';
import { placeRootList, placeSubmenu } from './menuPlacement';

const stage = stageEachTest();
/**
 * The menu tests below count on a window of the same height, for example where a full list ends at
 * 645.
 */
const viewport = { width: 800, height: 650 };
const size = { width: 200, height: 100 };

describe('placement', () => {
  // Each row gives a name, what differs from the base layout, and the expected top, left and
  // square corner. By default the list starts 5 px below the anchor, 320 + 5 = 325, and is centred
  // at 100 + 150 - 100 = 150. With a slot of 230 it needs 320 + 100 + 240 = 660 of 650 px, so it
  // flips: 300 - 100 - 10 - 240 = -50 lies above the page and becomes 5, and the room of the slot
  // brings it to 245.
  test.each([
    ['centred below a wide anchor', {}, [325, 150, 'top-left']],
    ['with the corner on the side of the pointer', { pointerX: 250 }, [325, 150, 'top-right']],
    ['touching the anchor from above', { position: 'top' }, [200, 200, 'bottom-right']],
    ['at the pointer', { position: 'auto', pointerX: 120 }, [325, 120, 'top-left']],
    ['at the right edge at most', { position: 'auto', pointerX: 790 }, [325, 600, 'top-right']],
    ['flush with a narrow anchor', { position: 'auto', anchor: new DOMRect(380, 300, 20, 20) }, [325, 200, 'top-left']],
    ['at the left edge at least', { anchor: new DOMRect(10, 300, 20, 20) }, [325, 0, 'top-right']],
    ['below the title bar', { size: { width: 200, height: 400 }, contentTop: 32 }, [37, 150, 'bottom-left']],
    ['below its attached component', { slotHeight: 40 }, [375, 150, 'top-left']],
    ['flipped because of its attached component', { slotHeight: 230 }, [245, 150, 'bottom-left']],
  ] as const)('a root list stands %s', (_case, layout, [top, left, corner]) => {
    // A row may bring its own anchor, size or position, because its layout is spread last.
    const anchor = new DOMRect(100, 300, 300, 20);
    expect(placeRootList({ size, viewport, anchor, position: 'default', ...layout })).toEqual({
      top,
      left,
      arrowPosition: `border-${corner}-radius`,
    });
  });

  // The results are relative to the parent list, whose top is 300: an entry at 340 gives 40. In
  // the corner, 600 + 100 exceeds 650 and 700 + 200 exceeds 800, so the submenu ends at the
  // entry's bottom, 630 - 100 - 300 = 230, and lies 200.5 px to the left. Inner offsets move a
  // first entry's submenu up by 10 and a last entry's down by 10.
  test.each([
    ['beside its entry', [100, 340], {}, [40, 200.5, 'top-left']],
    [
      'higher for a first entry with offsets',
      [100, 310],
      { hasInnerOffsets: true, isFirst: true },
      [0, 200.5, 'top-left'],
    ],
    ['upwards and to the left in the corner', [500, 600], {}, [230, -200.5, 'bottom-right']],
    [
      'lower for a last entry with offsets',
      [100, 600],
      { hasInnerOffsets: true, isLast: true },
      [240, 200.5, 'bottom-left'],
    ],
  ] as const)('a submenu stands %s', (_case, [x, y], layout, [top, left, corner]) => {
    const boxes = { anchor: new DOMRect(x, y, 200, 30), parent: new DOMRect(x, 300, 200, 340) };
    expect(
      placeSubmenu({ size, viewport, ...boxes, hasInnerOffsets: false, isFirst: false, isLast: false, ...layout }),
    ).toEqual({ top, left, arrowPosition: `border-${corner}-radius` });
  });
});

describe('a menu', () => {
  const entry = (name: string) => page.getByRole('menuitem', { name, exact: true });
  // The title doubles as the option, so titles must differ within one menu, submenus included: the
  // model returns the first match.
  const item = (title: string, more: Partial<ContextMenuItem> = {}) => ({ option: title, title, ...more });
  const boxOf = (element: Element) => element.getBoundingClientRect();

  // The button spans 300 to 330 and is narrower than the list, so a list of 200 px ends flush with
  // it and begins at 130.
  async function openMenu(items: ContextMenuItem[], attributes = {}, top = 100) {
    const $targetEl = $('<button>More</button>').css({ position: 'fixed', left: 300, top, width: 30, height: 30 });
    $targetEl.appendTo(stage.page)[0]?.focus();
    const menu = new ContextMenuComponent({ model: new ContextMenuModel({ items, $targetEl, ...attributes }) }).open();
    // Harmless after a test has closed the menu itself, as a second `remove` returns at once.
    stage.onClose(() => menu.remove());
    const list = menu.$('.js-context-menu')[0] as HTMLElement;
    // The list is placed and shown by a timer on the next turn, so right after `open` it must
    // still be hidden.
    expect(list).not.toBeVisible();
    await expect.element(list).toBeVisible();
    return { menu, list, $targetEl };
  }

  // The button ends at 640, which leaves no room below, so the list flips and ends at 610 - 10 =
  // 600. The computed radius runs clockwise from the top left, so the last value is the bottom
  // left corner.
  test('at the bottom of the window ends 10 px above its anchor, with one bottom corner square', async () => {
    const { list } = await openMenu([item('Pin'), item('Mute')], {}, 610);
    expect(boxOf(list).bottom).toBeCloseTo(600, 1);
    expect(getComputedStyle(list).borderRadius).toBe('8px 8px 8px 0px');
  });

  test('opens at the mouse after a right click, marks its row, and stands below the row for the menu key', async () => {
    const $row = $('<div tabindex="0">Ben</div>').css({ position: 'fixed', left: 0, top: 100, width: 600, height: 60 });
    $row.appendTo(stage.page).on('contextmenu', (event) => {
      event.preventDefault();
      new ContextMenuComponent({
        model: new ContextMenuModel({ items: [item('Mute')], $targetEl: $row, ...pointerOf(event) }),
      }).open();
    });
    const corner = () => {
      const { left, top } = boxOf(page.getByRole('menu').element());
      return [left, top, $row.hasClass('context-menu-target')];
    };
    await userEvent.click($row[0] as Element, { button: 'right', position: { x: 40, y: 20 } });
    await expect.element(entry('Mute')).toBeVisible();
    // The anchor is a box at the pointer, 200 px wide and without height, so the list begins at
    // its left edge, 40, and 5 px below the pointer: 120 + 5 = 125.
    expect(corner()).toEqual([40, 125, true]);
    await userEvent.keyboard('{Escape}');
    expect($row.hasClass('context-menu-target')).toBe(false);

    // A dispatched event has button 0 unless told otherwise, as with the menu key, so `pointerOf`
    // ignores the pointer. The list is centred under the row, 300 - 100 = 200, at 160 + 5 = 165,
    // and the row gets no mark.
    $row[0]?.dispatchEvent(new PointerEvent('contextmenu', { bubbles: true, clientX: 300, clientY: 130 }));
    await expect.element(entry('Mute')).toBeVisible();
    expect(corner()).toEqual([200, 165, false]);
  });

  test('gives way to a notice, after which the focus is back where the menu began', async () => {
    const { menu, $targetEl } = await openMenu([item('Pin')]);
    // The dialog draws the focus out of the menu, and the menu's focusout handler removes it.
    inUsersTurn(() => void tell({ title: 'Offline' }));
    await expect.element(page.getByRole('dialog')).toHaveFocus();
    expect(menu.el.isConnected).toBe(false);
    await userEvent.keyboard('{Enter}');
    expect([page.getByRole('dialog').query(), document.activeElement]).toEqual([null, $targetEl[0]]);
  });

  test('of 60 entries scrolls inside the window, and still shows a submenu', async () => {
    const action = vi.fn();
    const items = Array.from({ length: 59 }, (_, index) => item(`Entry ${index}`));
    const { list } = await openMenu([...items, item('Last', { submenu: [item('Deep', { action })] })]);
    // The height is capped at 650 - 10 = 640. That does not fit below the button, and flipped it
    // would begin at 100 - 640 - 10 = -550, so the top becomes 5.
    expect(boxOf(list)).toMatchObject({ top: 5, bottom: 645 });

    await entry('Last').hover();
    await entry('Deep').click();
    // The click also bubbles through the entry that holds the submenu, and must not select a
    // second time.
    expect(action).toHaveBeenCalledOnce();
  });

  test('moves to the edge after a resize, and keeps only its new square corner', async () => {
    const { list, $targetEl } = await openMenu([item('Pin')]);
    $targetEl.css('left', 10);
    window.dispatchEvent(new Event('resize'));
    // Flush with the button the list would begin at 40 - 200 = -160, so it is held at 0, where the
    // square corner changes to the top right. The earlier top left corner must be round again.
    expect([boxOf(list).left, getComputedStyle(list).borderRadius]).toEqual([0, '8px 0px 8px 8px']);
  });

  test('is gone before the action runs, and ignores a disabled entry', async () => {
    const ran: string[] = [];
    const action = () => ran.push('action');
    const { menu } = await openMenu([item('Off', { isDisabled: true, action }), item('On', { action })], {
      beforeClose: () => ran.push('close'),
    });
    // Without `force` the click would wait for the entry to become enabled.
    await entry('Off').click({ force: true });
    expect(menu.el.isConnected).toBe(true);
    await entry('On').click();
    expect(ran).toEqual(['close', 'action']);
  });

  test('shows a submenu only while the pointer is on its entry', async () => {
    await openMenu([item('Format', { submenu: [item('Bold')] }), item('Empty', { submenu: [] })]);
    await entry('Format').hover();
    await expect.element(entry('Bold')).toBeVisible();
    await entry('Empty').hover();
    // An empty submenu renders no list, and that of the other entry is closed, so only the root
    // list is left.
    expect(page.getByRole('menu').elements()).toHaveLength(1);
  });

  test('works by keyboard under a resting pointer, and gives the focus back', async () => {
    const action = vi.fn();
    const submenu = [item('Bold'), item('Italic', { action })];
    const { $targetEl } = await openMenu([item('Off', { isDisabled: true }), item('Format', { submenu })]);
    // The first arrow skips the disabled entry. The right arrow opens the submenu and focuses its
    // first entry, and the left arrow closes it again.
    await userEvent.keyboard('{ArrowDown}{ArrowRight}{ArrowLeft}');
    await expect.element(entry('Format')).toHaveFocus();
    await userEvent.keyboard('{Enter}');
    await expect.element(entry('Bold')).toHaveFocus();
    // Moving over a sibling closes the submenu that holds the focus. The focus must go to its
    // entry, or the arrows would have nowhere to go on from.
    await entry('Off').hover();
    await expect.element(entry('Format')).toHaveFocus();
    await userEvent.keyboard('{ArrowRight}');
    // jQuery derives mouseenter from mouseover, so this imitates a menu appearing under a pointer
    // that doesn't move. The submenu opened by key must survive it: the next arrow wraps from the
    // first entry to the last.
    entry('Off')
      .element()
      .dispatchEvent(new MouseEvent('mouseover', { bubbles: true }));
    await userEvent.keyboard('{ArrowUp}{Enter}');
    expect([action.mock.calls.length, document.activeElement]).toEqual([1, $targetEl[0]]);
  });

  test('stays for a click between its entries and closes on a right click beside it', async () => {
    const { menu, list } = await openMenu([item('Pin')], { innerOffsets: 'with-offset' });
    // Three pixels down lies within the list's inner offset, above the first entry, so the click
    // hits the list but no entry.
    await userEvent.click(list, { position: { x: 100, y: 3 } });
    expect(menu.el.isConnected).toBe(true);
    await userEvent.click(menu.el, { button: 'right', position: { x: 700, y: 500 } });
    expect(menu.el.isConnected).toBe(false);
  });

  test.each([
    '<input value="See you">',
    '<div contenteditable="true">See you</div>',
    '<div contenteditable="true">See <a contenteditable="false" style="letter-spacing: 150px">you</a></div>',
  ])('closes on a click in a field, and what is typed next goes there: %s', async (markup) => {
    // With `pre` the typed space stays a plain one in the editable elements, where a browser may
    // otherwise insert a no-break space and spoil the comparison.
    const field = $(markup)
      .css({ position: 'fixed', left: 20, top: 500, width: 300, whiteSpace: 'pre' })
      .appendTo(stage.page)[0];
    const { menu } = await openMenu([item('Pin')]);
    // The menu's box covers the field and takes the click. The point lies right of the short text,
    // so the caret belongs at the end; in the last case the wide letter spacing puts the
    // uneditable link under it.
    await userEvent.click(menu.el, { position: { x: 300, y: 508 } });
    await userEvent.keyboard(' soon');
    const written = field instanceof HTMLInputElement ? field.value : field?.textContent;
    expect([menu.el.isConnected, written]).toEqual([false, 'See you soon']);
  });

  test('that is removed a second time leaves the hook and a newer menu alone', async () => {
    const beforeClose = vi.fn();
    const older = await openMenu([item('Pin')], { beforeClose });
    await userEvent.keyboard('{Escape}');
    const newer = await openMenu([item('Pin')]);
    older.menu.remove();
    // The newer menu must still hold its claim on the key, which shows that the late `remove`
    // released nothing of it.
    await userEvent.keyboard('{Escape}');
    expect([beforeClose.mock.calls.length, newer.menu.el.isConnected]).toEqual([1, false]);
  });

  test('carries a component above its list, which can hide the list and close the menu', async () => {
    const component = ({ onOpenFullList, onClose }: MenuSubviewProps) => (
      <div style={{ height: 40 }}>
        <button type="button" onClick={onOpenFullList}>
          All
        </button>
        <button type="button" onClick={onClose}>
          Like
        </button>
      </div>
    );
    const { menu, list } = await openMenu([item('Pin')], { subviewPosition: 'top', subview: { component } });
    // The component renders later than the list and has no height at first, so the position is
    // polled until the resize observer has placed the list anew: 130 + 5 + 40 + 10 = 185. The
    // component then begins at 185 - 40 - 10 = 135.
    await expect.poll(() => boxOf(list).top).toBe(185);
    expect(boxOf(menu.$('.js-context-menu-subview')[0] as Element).top).toBe(135);

    await page.getByText('All').click();
    expect(list).not.toBeVisible();
    await page.getByText('Like').click();
    expect(menu.el.isConnected).toBe(false);
  });
});
