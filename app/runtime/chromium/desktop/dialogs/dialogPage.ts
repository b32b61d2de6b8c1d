/**
 * Draws a dialog into its page and carries the user's choice back. `drawDialog` fills the page's
 * elements, and a button, a folder, Escape or the submitted form each dispatch an `answer` event,
 * which takes the text of the name field along. `awaitAnswer` resolves with the first such event,
 * so it must be listening before the user chooses, and be called anew for each drawing. Both run
 * inside the page and can use nothing from outside their own bodies but its globals.
 */
export interface DialogContent {
  title: string;
  heading: string;
  detail: string;
  buttons: string[];
  defaultButton: number;
  cancelButton: number;
  isUnasked?: boolean;
  folders?: { name: string; label: string }[];
  field?: { label: string; value: string };
}

export interface DialogAnswer {
  button?: number;
  folder?: string;
  text: string;
}

/** Runs in the dialog's page, whose buttons are copies of its templates, and answers the height that the content needs. */
export async function drawDialog(content: DialogContent): Promise<number> {
  const part = (id: string) => document.getElementById(id) as HTMLInputElement;
  const answer = (choice: Omit<DialogAnswer, 'text'>) =>
    dispatchEvent(new CustomEvent('answer', { detail: { ...choice, text: part('name').value } }));
  const button = (look: string, textContent: string, choice: Omit<DialogAnswer, 'text'>) => {
    const { content: pattern } = document.getElementById(look) as HTMLTemplateElement;
    // A shallow copy brings the attributes of the template's button but not its children. The text
    // is set afterwards as `textContent`, so markup in a label stays text.
    const copy = pattern.firstElementChild?.cloneNode() as HTMLButtonElement;
    return Object.assign(copy, { textContent, onclick: () => answer(choice) });
  };
  const { title, heading, detail, folders, field, defaultButton, isUnasked } = content;

  document.title = title;
  Object.assign(document.forms[0] ?? {}, { role: isUnasked ? 'alertdialog' : 'dialog' });
  Object.assign(part('heading'), { textContent: heading });
  Object.assign(part('detail'), { textContent: detail, hidden: !detail });
  Object.assign(part('name'), { value: field?.value ?? '', ariaLabel: field?.label, hidden: !field });
  part('list').hidden = !folders;
  part('list').replaceChildren(...(folders ?? []).map(({ name, label }) => button('folder', label, { folder: name })));
  const buttons = content.buttons.map((label, index) =>
    button(index === defaultButton ? 'default-button' : 'button', label, { button: index }),
  );
  part('buttons').replaceChildren(...buttons);
  if (!isUnasked) (field ? part('name') : buttons[defaultButton])?.focus();
  document.onkeydown = (event) => {
    // A space in the name field is writing, so there it may repeat.
    const isPress = event.key === 'Enter' || (event.key === ' ' && event.target !== part('name'));
    // Held since before there was anything to read.
    if (event.repeat && isPress) event.preventDefault();
    if (event.key === 'Escape' && !event.repeat) answer({ button: content.cancelButton });
  };
  // Enter in the name field submits the form. Without `preventDefault` the page would load anew
  // and lose the dialog.
  document.onsubmit = (event) => {
    event.preventDefault();
    answer({ button: defaultButton });
  };
  const height = () => Math.ceil(document.forms[0]?.getBoundingClientRect().height ?? 0);
  // The first look at it asks for the fonts, and text may break otherwise in them.
  height();
  const fonts = [...document.fonts].filter(({ status }) => status === 'loading');
  // A font that fails to load must not keep the dialog from showing.
  await Promise.allSettled(fonts.map(({ loaded }) => loaded));
  return height();
}

/** Runs in the dialog's page. */
export function awaitAnswer(): Promise<DialogAnswer> {
  return new Promise((resolve) => {
    addEventListener('answer', (event) => resolve((event as CustomEvent).detail), { once: true });
  });
}
