/*
 * Tests the request hooks and the theme provider through small components that are rendered
 * against a fake host. Each test gets a host and a root of its own from `stage`, sets the host's
 * answers before rendering, and then compares the shown text and what reached the host.
 */
import { type ReactNode, useContext } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, onTestFinished, test, vi } from 'vitest';
import { Theme } from '../../../shared/records';
import { installFakeHost } from '../../core/host/testing';
import { ThemeContext, ThemeProvider, useIpcInvoke, useIpcSend } from '.';

function stage(options?: Parameters<typeof installFakeHost>[0]) {
  const host = installFakeHost(options);
  const element = document.createElement('div');
  const root = createRoot(element);
  // Runs after a failed test too. The root goes first, so that the components are gone before
  // their host is.
  onTestFinished(() => {
    root.unmount();
    host.uninstall();
    vi.restoreAllMocks();
  });
  return {
    host,
    render: (node: ReactNode) => root.render(node),
    // Rendering and the host's answers take their time, so the text is polled for and not read at
    // once.
    shows: (text: string) => expect.poll(() => element.textContent).toBe(text),
    click: () => element.querySelector('button')?.click(),
  };
}

function Request() {
  const { data, error, ipcInvoke } = useIpcInvoke('ipc-is-auto-launch-enabled');
  // The template turns null into a word: 'true null' means an answer and no failure.
  return <button type="button" onClick={ipcInvoke}>{`${data} ${error}`}</button>;
}

test('a request that fails keeps the last answer, and the next one clears the failure', async () => {
  const { host, render, shows, click } = stage();
  vi.spyOn(console, 'error').mockImplementation(() => {});
  // The answers come in this order: true, then a failure, then false for each later request.
  host.answer(
    'ipc-is-auto-launch-enabled',
    vi.fn().mockResolvedValueOnce(true).mockRejectedValueOnce(new Error('Broken')).mockResolvedValue(false),
  );
  render(<Request />);
  await shows('true null');
  click();
  await shows('true Error: Broken');
  click();
  await shows('false null');
});

function Message({ token, text }: { token: string; text: string }) {
  useIpcSend('ipc-create-and-show-window', { token });
  return text;
}

test('a message is sent again when its content changes, not at every rendering', async () => {
  const { host, render, shows } = stage();
  // The index makes each rendering visible: the second has the same token but the text '1', so
  // waiting for that text proves that it took place.
  for (const [index, token] of ['a', 'a', 'b'].entries()) {
    render(<Message token={token} text={String(index)} />);
    await shows(String(index));
  }
  // Three renderings give two messages, since the second one's argument list is new but equal in
  // content.
  await expect.poll(() => host.sentOn('ipc-create-and-show-window')).toEqual([[{ token: 'a' }], [{ token: 'b' }]]);
});

function ThemeSwitch() {
  const context = useContext(ThemeContext);
  return (
    <button type="button" onClick={() => context?.setTheme(Theme.Classic)}>
      {context?.theme}
    </button>
  );
}

test('the page wears the stored theme, and stores another', async () => {
  const { host, render, shows, click } = stage({ settings: { APP_THEME: Theme.Dark } });
  render(
    <ThemeProvider>
      <ThemeSwitch />
    </ThemeProvider>,
  );
  await shows('dark');
  await expect.poll(() => document.documentElement.dataset.theme).toBe('dark');
  click();
  // One click has to reach both the document and the host's settings.
  await expect
    .poll(() => [document.documentElement.dataset.theme, host.settings.APP_THEME])
    .toEqual(['classic', 'classic']);
});
