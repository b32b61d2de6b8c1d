import $ from 'jquery';
import { type FocusWish, takeFocus } from './takeFocus';

declare global {
  interface JQuery {
    /** Focuses a text input, if the keyboard is free to go there, and selects the characters from `start` to `end`. */
    setSelection(start: number, end: number): this;
    setCursorPosition(position: number): this;
    /** Focuses an editable element in the same way and puts the caret behind its last content. */
    focusEnd(wish?: FocusWish): this;
  }
}

export function installCaretHelpers(): void {
  $.fn.setSelection = function (start, end) {
    const input = this[0] as HTMLInputElement | undefined;
    takeFocus(input);
    input?.setSelectionRange(start, end);
    return this;
  };

  $.fn.setCursorPosition = function (position) {
    return this.setSelection(position, position);
  };

  $.fn.focusEnd = function (wish) {
    const element = this[0];
    if (!element?.isConnected) return this;
    element.normalize();
    if (takeFocus(element, wish)) getSelection()?.collapse(element, element.childNodes.length);
    return this;
  };
}
