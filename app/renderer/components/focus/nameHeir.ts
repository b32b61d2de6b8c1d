import { noteHeir } from './noteHeir';
import { takeFocus } from './takeFocus';

/** When what has the keyboard in this area is taken out of the page, the part that the selector finds there gets it. */
export function nameHeir(area: HTMLElement, selector: string): void {
  area.dataset.heir = selector;
  // The engine tells just before it takes the element out of the page.
  area.addEventListener('focusout', ({ target }) => {
    const element = target as Element;
    const heir = noteHeir(element);
    setTimeout(() => element.isConnected || takeFocus(heir(), { preventScroll: true }));
  });
}
