/*
 * Tries the jQuery caret helpers on a real input and a real editable element, reading back the
 * focus and the caret.
 */
import $ from 'jquery';
import { expect, test } from 'vitest';
import { stageEachTest } from '../../testing';

const stage = stageEachTest();

test('the caret helpers take the focus and place the caret, and pass over an empty set', () => {
  const $input = $<HTMLInputElement>('<input value="on holiday">').appendTo(stage.page);
  const selected = () => [document.activeElement, $input.prop('selectionStart'), $input.prop('selectionEnd')];
  $input.setSelection(3, 7);
  expect(selected()).toEqual([$input[0], 3, 7]);
  $input.setCursorPosition(2);
  // An empty set must neither throw nor disturb the input, whose caret stays at 2.
  $().setCursorPosition(5).focusEnd();
  expect(selected()).toEqual([$input[0], 2, 2]);

  $input[0]?.blur();
  const $editable = $('<div contenteditable><b>one</b> two</div>').appendTo(stage.page).focusEnd();
  // Typing shows where the caret is: the mark lands after the last text, outside the bold part.
  document.execCommand('insertText', false, '!');
  expect($editable.html()).toBe('<b>one</b> two!');
});
