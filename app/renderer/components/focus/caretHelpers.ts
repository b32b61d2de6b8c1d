import $ from 'jquery';

declare global {
  interface JQuery {
    /** Focuses a text input and selects the characters from `start` to `end`. */
    setSelection(start: number, end: number): this;
    setCursorPosition(position: number): this;
    /** Focuses an editable element and puts the caret behind its last content. */
    focusEnd(): this;
  }
}

export function installCaretHelpers(): void {
  $.fn.setSelection = function (start, end) {
    const input = this[0] as HTMLInputElement | undefined;
    input?.focus();
    input?.setSelectionRange(start, end);
    return this;
  };

  $.fn.setCursorPosition = function (position) {
    return this.setSelection(position, position);
  };

  $.fn.focusEnd = function () {
    const element = this[0];
    if (!element?.isConnected) return this;
    element.normalize();
    element.focus();
    getSelection()?.collapse(element, element.childNodes.length);
    return this;
  };
}
