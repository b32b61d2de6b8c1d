import { leaveAtom, takeFocus } from '../../components/focus';
import { ask } from '../../core/alerts';
import { createEvents } from '../../core/bus';
import { ALL_USERS_MENTION, MESSAGE_ACTIONS_TYPE, MIN_SERVER_VERSION } from '../../core/consts';
import { compareAvailabilityFeatures, copyToClipBoard, htmlStringToTextWithUrls } from '../../core/helpers';
import { localizationManager } from '../../core/i18n';
import { log } from '../../core/logging';
import { untilChatCloses } from '../../records/chats';
import { MentionModel } from '../mentions/MentionModel';
import type { MentionOption } from '../mentions/mentionOptions';
import { endOfField, replaceRange, scrollToCaret, select, selectionIn, stretchOf, wordAtCaret } from './caret';
import { easeWrapping } from './easeWrapping';
import { FormattingHistoryModel } from './FormattingHistoryModel';
import { addFormat, formatsOf, removeFormat, type SelectedFormats } from './formats';
import { SmartLinkModalView } from './SmartLinkModalView';
import { dressText, TypingFormats } from './TypingFormats';

export type EditorAction = (typeof MESSAGE_ACTIONS_TYPE)[keyof typeof MESSAGE_ACTIONS_TYPE];

/** With the address of each link behind its text. */
export function copyTextOf(range: Range): string {
  const holder = document.createElement('div');
  holder.append(range.cloneContents());
  return htmlStringToTextWithUrls(holder.innerHTML);
}

function createAtom<Tag extends 'a' | 'span'>(tag: Tag, textContent: string): HTMLElementTagNameMap[Tag] {
  return Object.assign(document.createElement(tag), { textContent, contentEditable: 'false' });
}

function createMention({ _id, name = '' }: MentionOption): HTMLElement {
  const mention = createAtom('span', `@${name}`);
  mention.className = 'text--highlight';
  if (_id !== ALL_USERS_MENTION._id) mention.dataset.userid = _id;
  return mention;
}

/**
 * Works on the one field of a composer. The field holds only text, formats, mentions and links, and a line break is a
 * character. `events` tells of "input" (the user has changed something) and of "fill" (the composer has).
 */
export class TextEditorModel {
  readonly events = createEvents();
  readonly history = new FormattingHistoryModel();
  readonly mentions: MentionModel;
  readonly typingFormats: TypingFormats;
  /** An input method is at work: the field and its keys are not ours. */
  isComposing = false;
  /** The link under the pointer when the menu opened. */
  savedSmartLink?: HTMLAnchorElement;
  private savedRange?: Range;
  private smartLinkModalView?: SmartLinkModalView;

  constructor(
    readonly field: HTMLElement,
    mentionHolder: HTMLElement,
  ) {
    this.mentions = new MentionModel(field, mentionHolder, (person) => this.addMention(person));
    this.typingFormats = new TypingFormats(field);
    this.updateHistory(true);
  }

  get isSmartLinkSupported(): boolean {
    return compareAvailabilityFeatures(MIN_SERVER_VERSION.SMART_LINK);
  }

  getHtmlString(): string {
    return this.field.innerHTML;
  }

  /** Since the field was filled. */
  isChanged(): boolean {
    return this.getHtmlString() !== this.history.getFormattingStart();
  }

  hasText(): boolean {
    return /\S/.test(this.field.textContent ?? '');
  }

  /** Undo does not reach back beyond this, unless it is a later state of the same text. */
  fill(markup: string, isLaterState = false): void {
    this.field.innerHTML = markup;
    easeWrapping(this.field);
    this.mentions.closeMentionsList();
    this.updateHistory(!isLaterState);
    if (document.activeElement === this.field) this.focusEnd();
    this.events.trigger('fill');
  }

  fillWithMention(person: MentionOption): void {
    this.fill(`${createMention(person).outerHTML} `);
  }

  updateHistory(startsOver = false): void {
    if (startsOver) this.history.resetHistory();
    this.history.pushState(this.getHtmlString());
  }

  /** Leaves the caret of who writes here already. */
  enter(from?: Element): void {
    if (document.activeElement !== this.field) this.focusEnd(from);
  }

  /** If the keyboard is free to come: who waits for an answer elsewhere in the composer goes on writing here. */
  focusEnd(from = this.field.closest('.dialog-keyboard__wrapper')): void {
    if (this.isComposing || !takeFocus(this.field, { from })) return;
    select(endOfField(this.field));
    this.field.scrollTop = this.field.scrollHeight;
  }

  /** Replaces the selection only inside the field; from anywhere else the text goes to the end. */
  insertText(text: string, range = this.caret()): void {
    const types = this.typingFormats.take(range);
    this.change(() => {
      const node = new Text(text.replace(/\r\n?/g, '\n'));
      easeWrapping(this.field, text);
      replaceRange(range, node);
      const caret = types && text ? dressText(this.field, node, types) : range;
      // The engine shows an empty last line only when one more break follows it.
      const isAtEnd = stretchOf(this.field, caret).end === this.field.textContent?.length;
      if (isAtEnd && node.data.endsWith('\n')) node.after('\n');
    });
  }

  addNewLine(): void {
    this.insertText('\n');
  }

  addEmoji(emoji: string): void {
    this.insertText(emoji);
  }

  /** Takes the place of the word at the caret. */
  addMention(person: MentionOption): void {
    const range = this.caret();
    const word = wordAtCaret(this.field);
    if (word) {
      range.setStart(word.node, word.start);
      range.setEnd(word.node, word.end);
    }
    this.change(() => {
      replaceRange(range, createMention(person));
      replaceRange(range, new Text(' '));
    });
  }

  /** A menu takes the focus, and its entries act on what was selected before. */
  saveRange(): void {
    this.savedRange = this.caret();
  }

  saveSmartLink(element: Element): void {
    this.savedSmartLink = element.closest<HTMLAnchorElement>('a[contenteditable]') ?? undefined;
  }

  isNoSelection(): boolean {
    return !this.savedRange?.toString();
  }

  getSelectedTextFormattingOptions(): SelectedFormats {
    return formatsOf(this.field, this.savedRange ?? this.caret());
  }

  formatText(type: number): void {
    const range = this.takeRange();
    if (range.toString()) this.change(() => addFormat(range, type));
  }

  /** Of the selection, or else of what is typed next. */
  toggleFormat(type: number): void {
    const range = this.caret();
    if (!range.toString()) {
      if (!this.history.isStateInHistory(this.getHtmlString())) this.updateHistory();
      this.typingFormats.toggle(type);
      return;
    }
    const hasFormat = formatsOf(this.field, range).common.includes(type);
    this.change(() => (hasFormat ? removeFormat(this.field, range, type) : addFormat(range, type)));
  }

  handleNotFormattingActions(action: EditorAction): void {
    const range = this.takeRange();
    const link = this.savedSmartLink;
    this.savedSmartLink = undefined;
    const actions: Record<EditorAction, () => unknown> = {
      [MESSAGE_ACTIONS_TYPE.CUT]: () => this.copy(range.toString()) && this.insertText('', range),
      [MESSAGE_ACTIONS_TYPE.COPY]: () => this.copy(copyTextOf(range)),
      [MESSAGE_ACTIONS_TYPE.PASTE]: () => this.paste(range),
      [MESSAGE_ACTIONS_TYPE.SELECT_ALL]: () => getSelection()?.selectAllChildren(this.field),
      [MESSAGE_ACTIONS_TYPE.UNDO]: () => this.showState(this.history.undo(this.getHtmlString())),
      [MESSAGE_ACTIONS_TYPE.REDO]: () => this.showState(this.history.redo()),
      [MESSAGE_ACTIONS_TYPE.REMOVE_FORMATTING]: () => this.change(() => removeFormat(this.field, range)),
      [MESSAGE_ACTIONS_TYPE.ADD_LINK]: () => this.openLinkDialog(range),
      [MESSAGE_ACTIONS_TYPE.EDIT_LINK]: () => link && this.openLinkDialog(range, link),
      [MESSAGE_ACTIONS_TYPE.REMOVE_LINK]: () => link && this.askToRemoveLink(link),
    };
    actions[action]();
  }

  destroy(): void {
    this.events.off();
    this.history.resetHistory();
    this.mentions.closeMentionsList();
    this.smartLinkModalView?.remove();
  }

  private caret(): Range {
    leaveAtom(this.field);
    return selectionIn(this.field) ?? endOfField(this.field);
  }

  private takeRange(): Range {
    const range = this.savedRange ?? this.caret();
    this.savedRange = undefined;
    return range;
  }

  /** One step of undo. */
  private change(rewrite: () => void): void {
    if (this.field.contentEditable !== 'true') return;
    this.updateHistory();
    rewrite();
    this.field.normalize();
    if (!this.field.textContent) this.field.replaceChildren();
    easeWrapping(this.field);
    scrollToCaret(this.field);
    this.events.trigger('input');
  }

  private showState(markup: string | null): void {
    if (markup === null) return;
    this.field.innerHTML = markup;
    easeWrapping(this.field);
    this.focusEnd();
    this.events.trigger('input');
  }

  private copy(text: string): boolean {
    try {
      copyToClipBoard(text);
      return true;
    } catch (error) {
      log.error('The selected text was not copied', error);
      return false;
    }
  }

  private async paste(range: Range): Promise<void> {
    try {
      const text = await navigator.clipboard.readText();
      if (text) this.insertText(text, range);
    } catch (error) {
      log.error('The clipboard could not be read', error);
    }
  }

  private openLinkDialog(range: Range, link?: HTMLAnchorElement): void {
    this.smartLinkModalView?.remove();
    this.smartLinkModalView = new SmartLinkModalView({
      text: link?.textContent ?? range.toString(),
      url: link?.getAttribute('href') ?? '',
      onSubmit: ({ text, url }) => {
        if (link?.isConnected) range.selectNode(link);
        const anchor = Object.assign(createAtom('a', text), { href: url, target: '_blank' });
        this.change(() => replaceRange(range, anchor));
      },
    }).open();
  }

  private async askToRemoveLink(link: HTMLAnchorElement): Promise<void> {
    const isSure = await ask({
      title: localizationManager.get('smart-link-modal-remove-title'),
      subtitle: link.textContent,
      answers: [{ title: localizationManager.get('remove'), isDanger: true }],
      until: [untilChatCloses()],
    });
    if (isSure) this.change(() => link.replaceWith(link.textContent ?? ''));
  }
}
