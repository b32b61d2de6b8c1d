import { SIMPLE_TEXT_FORMATTING_TYPES_MAP } from '../../core/consts';
import { rangeOf, select, selectionIn, stretchOf } from './caret';
import { formatsOf } from './formats';

interface Wish {
  types: readonly number[];
  /** Where the caret stood. From any other place it means nothing. */
  position: number;
}

/** Takes a text out of every format and link around it and puts it into these formats. Answers the caret behind it. */
export function dressText(field: HTMLElement, text: Text, types: readonly number[]): Range {
  let around = text.parentElement;
  while (around && around !== field && around.parentElement !== field) around = around.parentElement;
  if (around && around !== field) {
    const behind = new Range();
    behind.setStartAfter(text);
    behind.setEndAfter(around);
    around.after(text, behind.extractContents());
  }
  for (const type of types) {
    const element = document.createElement(SIMPLE_TEXT_FORMATTING_TYPES_MAP[type] ?? '');
    text.replaceWith(element);
    element.append(text);
  }
  for (const element of field.querySelectorAll('*')) if (!element.textContent) element.remove();
  const caret = new Range();
  caret.setStart(text, text.length);
  select(caret);
  return caret;
}

/**
 * What is typed next looks like the text before it, unless a key has switched a format just there. An empty field is
 * plain, also when the engine still remembers the look of what stood in it.
 */
export class TypingFormats {
  private wish?: Wish;

  constructor(private readonly field: HTMLElement) {}

  toggle(type: number): void {
    const position = this.positionOf(selectionIn(this.field));
    if (position === undefined) return;
    const types = this.wish?.position === position ? this.wish.types : this.typesAt(position);
    this.wish = { position, types: types.includes(type) ? types.filter((each) => each !== type) : [...types, type] };
  }

  /** The caret is moved on. */
  forget(): void {
    this.wish = undefined;
  }

  /** Before anything is written. */
  follow(caret = selectionIn(this.field)): void {
    if (this.wish && this.wish.position !== this.positionOf(caret)) this.forget();
    if (!this.field.firstChild) this.wish ??= { types: [], position: 0 };
  }

  /** For a text that is about to be put there. */
  take(caret: Range): readonly number[] | undefined {
    this.follow(caret);
    const types = this.wish?.types;
    this.forget();
    return types;
  }

  /** To what the engine has written since. */
  apply(): void {
    const { wish, field } = this;
    const end = wish && this.positionOf(selectionIn(field));
    if (!wish || end === wish.position) return;
    this.forget();
    if (end === undefined || end < wish.position) return;
    const range = rangeOf(field, { start: wish.position, end });
    const { common } = formatsOf(field, range);
    if (common.length === wish.types.length && common.every((type) => wish.types.includes(type))) return;

    const text = new Text(range.toString());
    range.deleteContents();
    range.insertNode(text);
    dressText(field, text, wish.types);
    field.normalize();
  }

  private positionOf(caret: Range | undefined): number | undefined {
    return caret?.collapsed ? stretchOf(this.field, caret).start : undefined;
  }

  private typesAt(position: number): readonly number[] {
    const start = Math.max(position - 1, 0);
    return formatsOf(this.field, rangeOf(this.field, { start, end: start + 1 })).common;
  }
}
