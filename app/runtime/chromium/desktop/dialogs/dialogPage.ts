/** The one page of the runtime's own dialogs. Its colours are the system's, in the scheme of the window below. */
export const DIALOG_PAGE = `<!doctype html><meta charset="utf-8"><style>
:root { color-scheme: light dark; --accent: #1f6feb; --line: color-mix(in srgb, CanvasText 18%, Canvas);
  --tint: color-mix(in srgb, CanvasText 7%, Canvas); --quiet: color-mix(in srgb, CanvasText 68%, Canvas) }
* { box-sizing: border-box; margin: 0 }
[hidden] { display: none !important }
body { font: 13px/1.45 system-ui, sans-serif; background: Canvas; color: CanvasText; overflow: hidden }
form { display: flex; flex-direction: column; gap: 12px; padding: 20px; max-height: 560px }
form:has(#list:not([hidden])) { height: 100vh; max-height: none; padding: 16px }
h1 { font-size: 15px; font-weight: 600; overflow-wrap: anywhere }
#detail { color: var(--quiet); white-space: pre-wrap; overflow-wrap: anywhere; overflow-y: auto }
#list { flex: 1; min-height: 0; overflow-y: auto; padding: 4px; border: 1px solid var(--line); border-radius: 8px }
#list button { display: block; width: 100%; height: 28px; padding: 0 10px; border: 0; text-align: start;
  font-weight: 400; overflow: hidden; text-overflow: ellipsis; white-space: nowrap; outline-offset: -2px }
#buttons { display: flex; flex-wrap: wrap; justify-content: flex-end; gap: 8px; margin-top: 8px }
button, input { flex: none; height: 32px; padding: 0 14px; border: 1px solid var(--line); border-radius: 6px;
  font: inherit; color: inherit; background: Canvas }
button { min-width: 84px; font-weight: 500 }
button:hover { background: var(--tint) }
button:active { background: var(--line) }
button.first { background: var(--accent); border-color: transparent; color: white }
button.first:hover { filter: brightness(1.1) }
button.first:active { filter: brightness(0.9) }
:focus-visible { outline: 2px solid var(--accent); outline-offset: 1px }
</style><form role="dialog" aria-labelledby="heading" aria-describedby="detail"><h1 id="heading"></h1><p id="detail"></p>
<div id="list"></div><input id="name" autocomplete="off" spellcheck="false"><div id="buttons"></div></form>`;

export interface DialogContent {
  title: string;
  heading: string;
  detail: string;
  buttons: string[];
  defaultButton: number;
  cancelButton: number;
  folders?: { name: string; label: string }[];
  field?: { label: string; value: string };
  colorScheme?: string;
}

export interface DialogAnswer {
  button?: number;
  folder?: string;
  text: string;
}

/** Runs in the dialog's page, and answers the height that the content needs. */
export function drawDialog(content: DialogContent): number {
  const part = (id: string) => document.getElementById(id) as HTMLInputElement;
  const answer = (choice: Omit<DialogAnswer, 'text'>) =>
    dispatchEvent(new CustomEvent('answer', { detail: { ...choice, text: part('name').value } }));
  const button = (textContent: string, choice: Omit<DialogAnswer, 'text'>) =>
    Object.assign(document.createElement('button'), { type: 'button', textContent, onclick: () => answer(choice) });
  const { title, heading, detail, folders, field, defaultButton } = content;

  document.title = title;
  document.documentElement.style.colorScheme = content.colorScheme ?? '';
  Object.assign(part('heading'), { textContent: heading });
  Object.assign(part('detail'), { textContent: detail, hidden: !detail });
  Object.assign(part('name'), { value: field?.value ?? '', ariaLabel: field?.label, hidden: !field });
  part('list').hidden = !folders;
  part('list').replaceChildren(...(folders ?? []).map(({ name, label }) => button(label, { folder: name })));
  const buttons = content.buttons.map((label, index) => button(label, { button: index }));
  buttons[defaultButton]?.classList.add('first');
  part('buttons').replaceChildren(...buttons);
  (field ? part('name') : buttons[defaultButton])?.focus();
  document.onkeydown = (event) => void (event.key === 'Escape' && answer({ button: content.cancelButton }));
  document.onsubmit = (event) => {
    event.preventDefault();
    answer({ button: defaultButton });
  };
  return Math.ceil(document.body.getBoundingClientRect().height);
}

/** Runs in the dialog's page. */
export function awaitAnswer(): Promise<DialogAnswer> {
  return new Promise((resolve) => {
    addEventListener('answer', (event) => resolve((event as CustomEvent).detail), { once: true });
  });
}
