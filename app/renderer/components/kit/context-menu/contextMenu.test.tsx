/*
 * Exercises the menu in a real browser, from opening through the store to what is measured on the
 * page, reached by pointer and keys. The expected numbers rest on a window of 800 by 650, which
 * leaves a room from 10 to 790 across and from 10 to 640 down.
 */
import { page, userEvent } from '@vitest/browser/context';
import { expect, test, vi } from 'vitest';
import { tell } from '../../../core/alerts';
import { inUsersTurn, stageEachTest } from '../../../testing';
import { catchErrorLog, settle } from '../samples/testing';
import { ContextMenuStore, closeMenu, type MenuEntry, openMenu } from '.';

const stage = stageEachTest();
/**
 * Without exact, "Chat 1" would also match "Chat 10".
 */
const entry = (name: string) => page.getByRole('menuitem', { name, exact: true });
/**
 * Index 0 is the main list and 1 the open submenu. Hidden lists have no accessible role and are
 * left out.
 */
const lists = () => page.getByRole('menu').elements() as HTMLElement[];
const edges = (index: number) => (lists()[index] as HTMLElement).getBoundingClientRect();
const entries = (count: number) => Array.from({ length: count }, (_, id) => ({ id, label: `Chat ${id}` }));
const isOpen = () => ContextMenuStore.getState().isOpen;

/**
 * The same onClick sits on an enabled, a disabled and a nested entry, so a single count shows
 * whether a disabled one was run by mistake.
 */
const sample = (onClick?: () => void): MenuEntry[] => [
  { id: 'reply', label: 'Reply', onClick },
  { id: 'edit', label: 'Edit', isDisabled: true, onClick },
  { id: 'forward', label: 'Forward', submenu: [...entries(5), { id: 'saved', label: 'Saved', onClick }] },
];

// At (780, 630) just 10 pixels remain on either side before the room ends, so the list flips both
// ways and its opposite corner meets the point.
test.each([
  [100, 100, 'left', 'top', 'borderTopLeftRadius'],
  [780, 630, 'right', 'bottom', 'borderBottomRightRadius'],
] as const)('a menu at %i, %i has its %s %s corner there, square', async (x, y, side, edge, corner) => {
  await settle(() => openMenu({ x, y, items: sample() }));
  expect([edges(0)[side], edges(0)[edge]].map(Math.round)).toEqual([x, y]);
  expect(getComputedStyle(lists()[0] as Element)[corner]).toBe('0px');
});

test('60 entries scroll inside the window', async () => {
  await settle(() => openMenu({ x: 100, y: 300, items: entries(60) }));
  // The height is capped at 640 - 10 = 630. Starting at 300 it would pass the bottom, flipping
  // gives -330, and the clamp brings the top back to 10.
  expect([edges(0).top, edges(0).bottom]).toEqual([10, 640]);
  await entry('Chat 59').click();
  expect(isOpen()).toBe(false);
});

test('a submenu without room opens to the left and upwards, and outlasts a visit to a disabled entry', async () => {
  const onClick = vi.fn();
  await settle(() => openMenu({ x: 780, y: 630, items: sample(onClick) }));
  await entry('Forward').hover();
  await expect.element(entry('Saved')).toBeVisible();
  // On the left the submenu touches the list: the inner offset is added just for a submenu on the
  // right. Opening upwards lines its bottom up with that of its entry.
  expect([edges(1).right, edges(1).bottom]).toEqual([
    edges(0).left,
    entry('Forward').element().getBoundingClientRect().bottom,
  ]);

  // The disabled entry must neither call onClick nor close anything, or Saved could not be clicked
  // next.
  await userEvent.click(document.querySelector('[data-id="context-menu-edit"]') as Element);
  await entry('Saved').click();
  expect([onClick.mock.calls.length, isOpen(), ContextMenuStore.getState().activeItem]).toEqual([1, false, null]);
});

test('the keys walk the entries and the submenu under a resting pointer, and the focus goes back to the opener', async () => {
  const onClick = vi.fn();
  stage.render(
    <button type="button" onClick={() => openMenu({ x: 400, y: 200, items: sample(onClick) })}>
      Open
    </button>,
  );
  await expect.element(page.getByRole('button')).toBeVisible();
  // Enter presses the button only if it has the focus, and this is also where the focus is
  // expected back at the end.
  (page.getByRole('button').element() as HTMLElement).focus();
  // The first arrow down reaches Reply, the second skips the disabled Edit and lands on Forward,
  // and the right arrow enters the submenu at its first entry.
  await userEvent.keyboard('{Enter}{ArrowDown}{ArrowDown}{ArrowRight}');
  expect(entry('Chat 0').element()).toHaveFocus();
  await userEvent.keyboard('{ArrowLeft}');
  expect(entry('Forward').element()).toHaveFocus();
  await userEvent.keyboard('{Enter}');
  // A mouseover without a mousemove is what a pointer at rest produces when something appears
  // beneath it. It must not take the menu away from the keys.
  await settle(() =>
    entry('Reply')
      .element()
      .dispatchEvent(new MouseEvent('mouseover', { bubbles: true })),
  );
  await userEvent.keyboard('{ArrowUp}{Enter}');
  expect([onClick.mock.calls.length, isOpen()]).toEqual([1, false]);
  expect(page.getByRole('button').element()).toHaveFocus();
});

// The actions are wrapped in functions so that they run after the menu has opened. The notice
// takes the focus away, which reaches the menu through its blur handler.
test.each([
  ['Escape', () => userEvent.keyboard('{Escape}')],
  ['a press beside it', () => userEvent.click(stage.page, { position: { x: 5, y: 5 } })],
  ['a resize', () => dispatchEvent(new Event('resize'))],
  ['a notice', () => settle(() => inUsersTurn(() => void tell({ title: 'Offline' })))],
])('%s closes the menu', async (_, dismiss) => {
  await settle(() => openMenu({ x: 100, y: 100, items: sample() }));
  await dismiss();
  expect(isOpen()).toBe(false);
});

test('the attached part stays inside the window above the list, can take its place and can close the menu', async () => {
  await settle(() =>
    openMenu({
      x: 700,
      y: 0,
      items: sample(),
      // At 320 wide the part would pass the right edge of the room, so it is pushed left to end at
      // 790. Asked for at 0, it is pushed down to start at 10, with the list below it.
      subview: (onExpand, onChoose) => (
        <nav style={{ width: 320 }}>
          <button type="button" onClick={onExpand}>
            More
          </button>
          <button type="button" onClick={onChoose}>
            Like
          </button>
        </nav>
      ),
    }),
  );
  const attached = page.getByRole('navigation').element().getBoundingClientRect();
  expect([attached.top, attached.right].map(Math.round)).toEqual([10, 790]);
  expect(attached.bottom).toBeLessThan(edges(0).top);

  await page.getByRole('button', { name: 'More' }).click();
  // The expanded part leaves the list in the document but hidden, so the query by role finds none.
  expect(lists()).toEqual([]);
  await page.getByRole('button', { name: 'Like' }).click();
  expect(isOpen()).toBe(false);
});

test('a view that empties the container under a menu does not spoil the next one', async () => {
  await settle(() => openMenu({ x: 100, y: 100, items: sample() }));
  // Removes the menu's nodes without React knowing. The next opening has to mount new ones, since
  // updating the old ones would change nodes that are no longer on the page.
  document.getElementById('context-menu-wrapper')?.replaceChildren();
  await settle(() => openMenu({ x: 100, y: 100, items: entries(1) }));
  expect(entry('Chat 0').element()).toBeVisible();
  await settle(closeMenu);
  expect(document.getElementById('context-menu-wrapper')).toBeEmptyDOMElement();
});

test.each([
  [
    'context-menu-wrapper',
    '[ContextMenuInner] Failed while trying to create context menu, #context-menu-wrapper not found!',
  ],
  ['page', '[ContextMenuList] Failed while trying to show context menu, #page not found!'],
])('without #%s the menu is logged and closed', async (id, message) => {
  const logged = catchErrorLog();
  // The element stays and just the lookup by id fails. The missing container throws while
  // rendering and the missing page while placing; the error boundary handles both and closes the
  // menu.
  document.getElementById(id)?.removeAttribute('id');
  await settle(() => openMenu({ x: 0, y: 0, items: sample() }));
  expect(logged()).toContain(message);
  expect(isOpen()).toBe(false);
});
