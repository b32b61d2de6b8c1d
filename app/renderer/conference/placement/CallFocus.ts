import { isFocusLost, takeFocus } from '../../components/focus';

/**
 * Puts the keyboard into a call that opens: on the window as a whole, where no stray key hangs up and Tab leads to the
 * first control. Who has gone on since the answer, to write for instance, is left there.
 */
export class CallFocus {
  constructor(private readonly el: HTMLElement) {
    el.addEventListener('keydown', (event) => {
      // A docked call stands in a column that scrolls, and Space would push it out of sight.
      if (event.key === ' ' && event.target === el) event.preventDefault();
    });
  }

  take(): void {
    takeFocus(this.el, { from: document.body, preventScroll: true });
  }

  /** The control that moved the window may have no place in its new one. */
  keep(): void {
    if (isFocusLost()) takeFocus(this.el, { preventScroll: true });
  }
}
