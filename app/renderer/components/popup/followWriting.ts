type Field = HTMLInputElement | HTMLTextAreaElement;

function isField(target: EventTarget | null): target is Field {
  const isText = target instanceof HTMLTextAreaElement || target instanceof HTMLInputElement;
  return isText && target.type !== 'search';
}

/**
 * Answers whether a form holds a text that the user has written. What is on its way to the server is inert, and safe;
 * what nobody can see any more has served.
 */
export function followWriting(form: HTMLElement, signal: AbortSignal): () => boolean {
  const before = new Map<Field, string>();
  const note = ({ target }: Event) => {
    if (isField(target) && !before.has(target)) before.set(target, target.value);
  };
  form.addEventListener('beforeinput', note, { signal, capture: true });
  return () =>
    [...before].some(
      ([field, text]) =>
        field.value.trim() !== '' && field.value !== text && field.checkVisibility() && !field.closest('[inert]'),
    );
}
