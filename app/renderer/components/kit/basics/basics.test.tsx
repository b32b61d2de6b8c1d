/*
 * Renders the kit's basic components in a browser page and checks what a user would meet: loading
 * and disabled states, focus, link addresses, colours and key presses. The tests draw on one stage
 * and await `settle` around each render before they query the page.
 */
import { page, userEvent } from '@vitest/browser/context';
import { expect, test, vi } from 'vitest';
import { stageEachTest } from '../../../testing';
import { ConfirmModalView } from '../../popup';
import { Icon } from '../icons';
import { settle } from '../samples/testing';
import { Button, ButtonGroup, EscapeHtml, IconButton, Link, Typography } from '.';

const stage = stageEachTest();
/**
 * Finds a button by its accessible name, which for an icon button is its `aria-label`.
 */
const button = (name: string) => page.getByRole('button', { name }).element() as HTMLElement;

test('a loading button keeps its label, swaps its icon and cannot be pressed', async () => {
  await settle(() =>
    stage.render(
      <Button isLoading icon={() => <Icon.Pin />}>
        Pin
      </Button>,
    ),
  );
  expect(button('Pin')).toBeDisabled();
  // A single child means that the loader has replaced the pin. The label is a text node, which
  // `children` leaves out.
  expect([...button('Pin').children].map((icon) => icon.className)).toEqual(['ui-kit__icon ui-kit-icon__loader']);
});

test('a disabled icon button is skipped by Tab and ignores the keys even while it has the focus', async () => {
  const onClick = vi.fn();
  await settle(() =>
    stage.render(
      <>
        <Button>Before</Button>
        <IconButton aria-label="Off" disabled onClick={onClick} />
        <IconButton aria-label="Busy" isLoading onClick={onClick} />
      </>,
    ),
  );
  // Script can focus this button because it is disabled by ARIA alone, so the keys really arrive.
  // The string below presses Enter, then Space.
  button('Off').focus();
  await userEvent.keyboard('{Enter} ');
  expect(onClick).not.toHaveBeenCalled();
  expect(button('Off')).toHaveAttribute('aria-disabled', 'true');

  button('Before').focus();
  // Tab passes over "Off", whose tab index is -1, and lands on "Busy". The one call counted comes
  // from there, since a busy button still answers.
  await userEvent.keyboard('{Tab}{Enter}');
  expect(button('Busy')).toHaveFocus();
  expect(onClick).toHaveBeenCalledOnce();
});

test('icon buttons take size and class from their group unless they have their own', async () => {
  await settle(() =>
    stage.render(
      <ButtonGroup iconSize={18} buttonClassName="shared">
        <IconButton aria-label="Plain">
          <Icon.Pin />
        </IconButton>
        <IconButton aria-label="Own" iconSize={24} className="own">
          <Icon.Pin />
        </IconButton>
      </ButtonGroup>,
    ),
  );
  // The width of an icon follows the font size: 18 comes from the group, 24 from the button's own
  // prop.
  expect([...stage.page.querySelectorAll('svg')].map((svg) => svg.clientWidth)).toEqual([18, 24]);
  // Unlike the other props, the class does not replace that of the group; the two are joined.
  expect(button('Own')).toHaveClass('own', 'shared');
});

// The flag tells whether the address survives. The path and the blob address pass because they
// share the page's origin. URL parsing drops the leading space and the tab and ignores case, so
// the fifth address is read as a `javascript:` one.
test.each([
  ['https://example.org/a?b=1&c=2', true],
  ['/api/v2/file/7', true],
  [`blob:${location.origin}/7`, true],
  ['javascript:alert(1)', false],
  [' JaVa\tscript:alert(1)', false],
  ['file:///etc/passwd', false],
  ['data:text/html,x', false],
])('a link to %s keeps its address: %s', async (href, isKept) => {
  await settle(() => stage.render(<Link href={href}>Open</Link>));
  expect(page.getByRole('link').element().getAttribute('href')).toBe(isKept ? href : null);
});

test('a disabled link loses its address and its tab stop but still raises its click', async () => {
  const onClick = vi.fn();
  await settle(() =>
    stage.render(
      <Link href="https://example.org" disabled onClick={onClick}>
        Open
      </Link>,
    ),
  );
  const link = page.getByRole('link').element() as HTMLAnchorElement;
  link.click();
  // The `href` property of an anchor without the attribute reads as an empty string.
  expect([link.href, link.tabIndex, onClick.mock.calls.length]).toEqual(['', -1, 1]);
});

test('text without a colour of its own takes the nearest one, not that of an outer text', async () => {
  await settle(() =>
    stage.render(
      <Typography component="div" color="var(--color-danger)">
        <b style={{ color: 'var(--color-success)' }}>
          <Typography>
            <EscapeHtml text="&lt;img&gt;" />
          </Typography>
        </b>
      </Typography>,
    ),
  );
  // In order: the inner text, the `b` with its own colour, and the outer text, which is the first
  // match for the class in the document.
  const colors = ['p', 'b', '.typography-body-13'].map(
    (selector) => getComputedStyle(stage.page.querySelector(selector) as Element).color,
  );
  expect(colors[0]).toBe(colors[1]);
  expect(colors[0]).not.toBe(colors[2]);
  // Getting the angle brackets back as text shows that no element was made of them.
  expect(stage.page.textContent).toBe('<img>');
});

test('Enter on a link that asks a question does not answer it as well', async () => {
  const action = vi.fn();
  const ask = () => void stage.show(new ConfirmModalView({ title: 'Leave?', submits: [{ title: 'Yes', action }] }));
  // Without an `href` the browser does not turn Enter into a click, so this goes through the
  // link's own key handler.
  await settle(() => stage.render(<Link onClick={ask}>Leave the group</Link>));
  stage.page.querySelector('a')?.focus();
  await userEvent.keyboard('{Enter}');
  // No action and one open dialog: the press raised the question and was not also taken as its
  // answer.
  expect([action.mock.calls, page.getByRole('dialog').elements().length]).toEqual([[], 1]);
});
