import { rangeOf, select, selectionIn, stretchOf, wordAtCaret } from '../editor/caret';
import type { TextEditorModel } from '../editor/TextEditorModel';

/** What stood around the caret at the first Enter, and behind which letter each was pressed. */
interface Asked {
  word: string;
  before: string;
  after: string;
  enters: number[];
}

/**
 * Enter behind "@ben" means Ben, also while the members are still on their way: it waits for them, unless the user leaves
 * the field or changes the word. What is typed behind it goes on where it leads to.
 */
export class EarlyEnter {
  private asked?: Asked;

  constructor(
    private readonly editor: TextEditorModel,
    private readonly send: () => void,
  ) {}

  /** Answers whether this Enter waits. */
  press(): boolean {
    const { editor, text } = this;
    const range = selectionIn(editor.field);
    const word = wordAtCaret(editor.field)?.text ?? '';
    const { end } = range ? stretchOf(editor.field, range) : { end: text.length };
    if (!this.isMeant) {
      if (!editor.mentions.isAwaited(word)) return false;
      this.asked = { word, before: text.slice(0, end), after: text.slice(end), enters: [] };
    }
    const enters = this.asked?.enters;
    if (enters?.at(-1) !== end) enters?.push(end);
    return true;
  }

  /** Members have come, or none will. */
  settle(): void {
    const { asked, editor, text } = this;
    if (!asked || (this.isMeant && editor.mentions.isAwaited(asked.word))) return;
    const isMeant = this.isMeant;
    this.asked = undefined;
    if (!isMeant) return;
    const end = text.length - asked.after.length;
    const typed = asked.enters.map((start, index) => text.slice(start, asked.enters[index + 1] ?? end));
    if (typed.some(Boolean)) {
      select(rangeOf(editor.field, { start: asked.before.length, end }));
      editor.insertText('');
    }
    editor.mentions.handleInputChange();
    for (const next of typed) {
      if (editor.mentions.isVisible) editor.mentions.actionOfKey('Enter')?.();
      else this.send();
      if (next) editor.insertText(next);
    }
  }

  private get text(): string {
    return this.editor.field.textContent ?? '';
  }

  private get isMeant(): boolean {
    const { asked, text, editor } = this;
    if (!asked || document.activeElement !== editor.field) return false;
    const { before, after } = asked;
    return text.length >= before.length + after.length && text.startsWith(before) && text.endsWith(after);
  }
}
