/*
 * Shows a menu at the pointer with the commands that fit the clicked element. The entries are
 * collected first, and without any nothing is drawn; then the items are built in a shadow root and
 * the window listens for whatever moves the choice or closes the menu. Pointer and keyboard share
 * `current`, and `close` ends the listening and removes the menu in one go.
 */
import type { EditCommand, PageContextMenu } from '../../../api';

/** Runs as source in the agent's world. The browser's own menu would offer a browser's commands. */
export function showContextMenu(
  event: MouseEvent,
  { labels, canInspect }: PageContextMenu,
  actions: { edit(command: EditCommand): void; inspect(): void },
): void {
  // The innermost element, also within an open shadow tree, where `event.target` would name just
  // the host element.
  const target = event.composedPath()[0] as HTMLElement;
  const field = target instanceof HTMLInputElement || target instanceof HTMLTextAreaElement ? target : undefined;
  const isEditable = target.isContentEditable || field?.matches(':read-write');
  const canCopy = field?.type !== 'password' && String(getSelection()) !== '';

  // Loads the picture anew with CORS, since a canvas that has drawn another site's picture without
  // it cannot be exported. If the server does not allow that, `decode` rejects and the caller logs
  // it.
  async function copyImage(image: HTMLImageElement): Promise<void> {
    const own = new Image();
    own.crossOrigin = 'anonymous';
    own.src = image.currentSrc;
    await own.decode();
    const canvas = new OffscreenCanvas(own.naturalWidth, own.naturalHeight);
    canvas.getContext('2d')?.drawImage(own, 0, 0);
    await navigator.clipboard.write([new ClipboardItem({ 'image/png': canvas.convertToBlob() })]);
  }

  const entries: [label: string, isEnabled: boolean, run: () => void][] = [];
  if (isEditable) entries.push([labels.cut, canCopy, () => actions.edit('cut')]);
  // In a field without a selection the entry is shown greyed; elsewhere it is left out.
  if (isEditable || canCopy) entries.push([labels.copy, canCopy, () => actions.edit('copy')]);
  if (isEditable) entries.push([labels.paste, true, () => actions.edit('paste')]);
  if (target instanceof HTMLImageElement) {
    entries.push([labels.copyImage, true, () => void copyImage(target).catch(console.error)]);
  }
  if (canInspect) entries.push([labels.inspect, true, actions.inspect]);
  if (entries.length === 0) return;

  const holder = document.createElement('div');
  // Page selectors do not reach into the shadow root. It has to be open, or `composedPath` in
  // `onPress` would not contain the menu.
  const root = holder.attachShadow({ mode: 'open' });
  const sheet = new CSSStyleSheet();
  sheet.replaceSync(`
    [role=menu] { inset: auto; margin: 0; min-width: 150px; padding: 4px; border-radius: 8px; font-size: 13px;
      border: 1px solid color-mix(in srgb, CanvasText 14%, Canvas); background: Canvas; color: CanvasText;
      box-shadow: 0 4px 16px rgb(0 0 0 / 18%); cursor: default; user-select: none; --window-drag: no-drag }
    [role=menuitem] { padding: 0 12px; line-height: 28px; border-radius: 4px; white-space: nowrap }
    [aria-disabled=true] { color: GrayText }
    .current { background: color-mix(in srgb, CanvasText 9%, Canvas) }`);
  root.adoptedStyleSheets = [sheet];
  // A manual popover does not close by itself on Escape or a press elsewhere; the listeners below
  // see to that.
  const menu = root.appendChild(Object.assign(document.createElement('div'), { role: 'menu', popover: 'manual' }));

  const listening = new AbortController();
  const close = () => {
    listening.abort();
    holder.remove();
  };
  const usable: HTMLElement[] = [];
  let current: HTMLElement | undefined;
  const pointAt = (item: HTMLElement | undefined) => {
    current?.classList.remove('current');
    current = item;
    current?.classList.add('current');
  };
  for (const [label, isEnabled, run] of entries) {
    const item = menu.appendChild(document.createElement('div'));
    Object.assign(item, { role: 'menuitem', textContent: label, ariaDisabled: String(!isEnabled) });
    // Not "onmouseenter": the menu opens under a resting pointer, and the keyboard may have pointed elsewhere by then.
    item.onmousemove = () => pointAt(isEnabled ? item : undefined);
    item.onclick = (click) => {
      click.stopPropagation();
      // Enter arrives as a scripted click, for which `isTrusted` is false, so such a click counts
      // only on the current item.
      if (!isEnabled || !(click.isTrusted || item === current)) return;
      close();
      run();
    };
    if (isEnabled) usable.push(item);
  }

  // The focus and the selection stay where they are, for the command acts on them.
  function onPress(press: Event): void {
    if (!press.composedPath().includes(menu)) return void close();
    press.stopImmediatePropagation();
    // The default action of `mousedown` would move the focus and clear the selection.
    if (press.type === 'mousedown') press.preventDefault();
  }
  function onKey(key: KeyboardEvent): void {
    key.preventDefault();
    key.stopImmediatePropagation();
    // With three items and none current, `place` is -1: Down goes to 0, and Up to `at(-1)`, the
    // last. Down from 2 gives 3 % 3 = 0, Up from 0 again the last.
    const place = current ? usable.indexOf(current) : -1;
    if (key.key === 'ArrowDown') pointAt(usable[(place + 1) % usable.length]);
    else if (key.key === 'ArrowUp') pointAt(usable.at(Math.max(place, 0) - 1));
    else if (key.key === 'Enter' && key.isTrusted) current?.click();
    else close();
  }
  const options = { capture: true, signal: listening.signal };
  for (const type of ['pointerdown', 'mousedown']) addEventListener(type, onPress, options);
  // Not captured: `blur` does not bubble, so a field that loses the focus does not close the menu,
  // but the window doing so does.
  for (const type of ['blur', 'resize', 'wheel']) addEventListener(type, close, { signal: listening.signal });
  addEventListener('keydown', onKey, options);

  // Inside an open modal dialog, since everything outside it is inert.
  (target.closest('dialog') ?? document.body).append(holder);
  // Has to be shown before it is placed, as a hidden popover measures 0. A menu 150 wide, opened
  // at 700 in a window of 800, moves to 800 - 150 - 4 = 646.
  menu.showPopover();
  menu.style.left = `${Math.max(0, Math.min(event.clientX, innerWidth - menu.offsetWidth - 4))}px`;
  menu.style.top = `${Math.max(0, Math.min(event.clientY, innerHeight - menu.offsetHeight - 4))}px`;
}
