/*
 * Turns the field's DOM events into calls on the editor, its mentions list and the composer that
 * owns it. Before an edit, `beforeinput` decides whether the engine may write or the editor does
 * it instead. After the engine's edit, the markup is tidied and a switched format applied, and
 * then the editor's own `input` event tells the mentions list. During a composition the engine
 * writes undisturbed, and the tidying waits for its end.
 */
import { leaveAtom } from '../../components/focus';
import { KEY_CODES, MESSAGE_ACTIONS_TYPE, MESSAGE_ENTITY_TYPE } from '../../core/consts';
import { selectionIn } from './caret';
import { easeWrapping } from './easeWrapping';
import { copyTextOf, type EditorAction, type TextEditorModel } from './TextEditorModel';
import { tidyField } from './tidyField';

/** What means something to the composer rather than to the text. */
interface FieldOwner {
  /**
   * Runs for an Enter without modifiers, once `holdsEnter` has declined it and while no mentions
   * list is open.
   */
  onEnter(): void;
  /** Keeps this Enter for later, if it comes before what it chooses from. */
  holdsEnter(): boolean;
  /**
   * Asked at each Escape; when false, the key travels on untouched.
   */
  readonly hearsEscape: boolean;
  onEscape(): void;
  onUpInEmptyField(): void;
  onBlur(): void;
}

const FORMATS: Record<string, number | undefined> = {
  formatBold: MESSAGE_ENTITY_TYPE.BOLD,
  formatItalic: MESSAGE_ENTITY_TYPE.ITALIC,
  formatUnderline: MESSAGE_ENTITY_TYPE.UNDERLINE,
  formatStrikeThrough: MESSAGE_ENTITY_TYPE.STRIKE,
};
const HISTORY_STEPS: Record<string, EditorAction | undefined> = {
  historyUndo: MESSAGE_ACTIONS_TYPE.UNDO,
  historyRedo: MESSAGE_ACTIONS_TYPE.REDO,
};
/** These leave nothing but text, or take some away. */
const LEFT_TO_THE_ENGINE = /^(?:insert(?:Text|ReplacementText|CompositionText)$|delete(?!ByDrag))/;

/** The engine would make elements of its own, and keep an undo history that knows nothing of ours. */
function steerInput(editor: TextEditorModel, event: InputEvent): void {
  const { inputType, data } = event;
  const hasLines = inputType === 'insertText' && /[\r\n]/.test(data ?? '');
  // Or undo would step back to the last blank, past words that one key has just wiped out.
  if (/^(?:insert|delete)/.test(inputType) && !event.isComposing && !getSelection()?.isCollapsed)
    editor.updateHistory();
  // Has to come before the letters are written: it drops a switched format if the caret has left
  // its place.
  if (!event.isComposing) editor.typingFormats.follow();
  if (event.isComposing || (LEFT_TO_THE_ENGINE.test(inputType) && !hasLines)) return;
  // From here on the engine writes nothing. A kind of input without a branch below, such as a
  // drop, therefore does nothing at all.
  event.preventDefault();
  const [format, step] = [FORMATS[inputType], HISTORY_STEPS[inputType]];
  if (hasLines) editor.insertText(data ?? '');
  else if (format) editor.toggleFormat(format);
  else if (step) editor.handleNotFormattingActions(step);
  else if (inputType === 'insertParagraph' || inputType === 'insertLineBreak') editor.addNewLine();
}

/** On a layout without Latin letters, by the key's place. */
function historyStepOf(event: KeyboardEvent): EditorAction | undefined {
  // Alt is left out because AltGr can report itself as Ctrl with Alt.
  if (!(event.ctrlKey || event.metaKey) || event.altKey) return undefined;
  // `я` on the key `KeyZ` gives `Z`. A Latin letter goes before its place, so `z` on a German
  // layout is still undo, though its code is `KeyY`.
  const letter = /^[\x20-\x7e]$/.test(event.key) ? event.key.toUpperCase() : event.code.replace('Key', '');
  if (letter === 'Y' || (letter === 'Z' && event.shiftKey)) return MESSAGE_ACTIONS_TYPE.REDO;
  return letter === 'Z' ? MESSAGE_ACTIONS_TYPE.UNDO : undefined;
}

/**
 * The order decides who gets a key: history first, then an Enter held back, then an open mentions
 * list, then the owner. `undefined` leaves the key to the engine.
 */
function actionOfKey(editor: TextEditorModel, owner: FieldOwner, event: KeyboardEvent): (() => void) | undefined {
  const step = historyStepOf(event);
  // With the list open the step is skipped, but the key is still swallowed, so the engine's own
  // undo stays out.
  if (step) return () => editor.mentions.isVisible || editor.handleNotFormattingActions(step);
  const isPlainEnter = event.key === 'Enter' && !(event.altKey || event.ctrlKey || event.metaKey || event.shiftKey);
  // An empty action rather than `undefined`, so that the Enter is swallowed.
  if (isPlainEnter && owner.holdsEnter()) return () => {};
  if (editor.mentions.isVisible) return editor.mentions.actionOfKey(event.key);
  // The owner's callbacks are later called without their object, so they must not rely on `this`.
  if (event.key === 'Escape') return owner.hearsEscape ? owner.onEscape : undefined;
  if (event.key === 'ArrowUp') return editor.field.textContent ? undefined : owner.onUpInEmptyField;
  if (event.key !== 'Enter') return undefined;
  return isPlainEnter ? owner.onEnter : () => editor.addNewLine();
}

function handleKeyPressed(editor: TextEditorModel, owner: FieldOwner, event: KeyboardEvent): void {
  if (event.isComposing) {
    // Keeps the key from listeners further up, but not from the composition, which needs the
    // default.
    event.stopPropagation();
    return;
  }
  // Saved on the way down, before the key changes the text; this makes undo go word by word.
  if (event.keyCode === KEY_CODES.SPACE || event.keyCode === KEY_CODES.BACKSPACE) editor.updateHistory();
  const action = actionOfKey(editor, owner, event);
  if (!action) return;
  event.preventDefault();
  event.stopPropagation();
  action();
}

function handleCopyText({ field }: TextEditorModel, event: ClipboardEvent): void {
  const range = selectionIn(field);
  if (!range?.toString()) return;
  // Without this the engine would put its own copy on the clipboard instead.
  event.preventDefault();
  event.clipboardData?.setData('text/plain', copyTextOf(range));
}

/** Markup never gets in. Pasted files are not the field's business, so the event travels on. */
function handlePaste(editor: TextEditorModel, event: ClipboardEvent): void {
  event.preventDefault();
  const text = event.clipboardData?.getData('text/plain').trim();
  if (text) editor.insertText(text);
}

/** Connects the field's own events to its editor, until the signal ends. */
export function followField(editor: TextEditorModel, owner: FieldOwner, signal: AbortSignal): void {
  const { field, mentions, typingFormats } = editor;
  const on = <Name extends keyof HTMLElementEventMap>(name: Name, handle: (event: HTMLElementEventMap[Name]) => void) =>
    field.addEventListener(name, handle, { signal });

  // Tidying comes first, since the switched format is compared with the markup that it leaves.
  function handleInput(): void {
    if (!editor.isComposing) {
      tidyField(field);
      easeWrapping(field);
      typingFormats.apply();
    }
    editor.events.trigger('input');
  }

  on('beforeinput', (event) => steerInput(editor, event));
  on('input', handleInput);
  on('compositionstart', () => {
    // `beforeinput` skips this during a composition, so it is done once at the start.
    typingFormats.follow();
    editor.isComposing = true;
  });
  on('compositionend', () => {
    // Must be cleared first, or `handleInput` would skip the tidying again.
    editor.isComposing = false;
    handleInput();
  });
  // Comparing positions is not enough: Left and then Right end at the same place, yet the switched
  // format must be gone.
  on('keydown', ({ key }) => /^(Arrow|Home|End|Page)/.test(key) && typingFormats.forget());
  on('keydown', (event) => handleKeyPressed(editor, owner, event));
  on('mousedown', () => typingFormats.forget());
  on('keyup', ({ key }) => (key === 'ArrowLeft' || key === 'ArrowRight') && mentions.handleInputChange());
  on('copy', (event) => handleCopyText(editor, event));
  on('paste', (event) => handlePaste(editor, event));
  on('click', () => leaveAtom(field));
  // `detail` counts the clicks; the third in a row selects the whole text.
  on('click', ({ detail }) => (detail === 3 ? getSelection()?.selectAllChildren(field) : mentions.handleInputChange()));
  on('focus', () => mentions.handleInputChange());
  on('blur', () => mentions.closeMentionsList());
  on('blur', owner.onBlur);
  editor.events.on('input', () => mentions.handleInputChange());
}
