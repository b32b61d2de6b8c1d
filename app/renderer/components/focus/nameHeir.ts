import { canTakeKeys } from './isFocusLost';
import { noteHeir } from './noteHeir';
import { takeFocus } from './takeFocus';

/** When what has the keyboard in this area goes, or can take no more keys, the part that the selector finds there gets it. */
export function nameHeir(area: HTMLElement, selector: string): void {
  area.dataset.heir = selector;
  // The engine tells just before it takes the element out of the page.
  area.addEventListener('focusout', ({ target }) => {
    const heir = noteHeir(target as Element);
    setTimeout(() => canTakeKeys(target as Element) || takeFocus(heir(), { preventScroll: true }));
  });
}
