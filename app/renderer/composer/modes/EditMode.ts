import type { MessageModel } from '../../records/messages';
import type { TextEditorModel } from '../editor/TextEditorModel';
import { joinMarkup, toMarkup } from '../editor/WrittenText';
import { type ComposerState, copyOf } from './ComposerState';

interface LeftEdit {
  message: MessageModel;
  markup: string;
  isDeleted?: boolean;
}

/** The edit of a message, which puts the field's text aside for as long as it lasts. */
export class EditMode {
  constructor(
    private readonly state: ComposerState,
    private readonly editor: TextEditorModel,
  ) {}

  start(message: MessageModel): void {
    this.state.update({ edit: { message: copyOf(message), markupBefore: this.editor.getHtmlString() } });
    const markup = toMarkup(message.getMessage(), message.get('entities'), { withoutAddresses: true });
    // Typing on at the end must not lengthen a hashtag, or open the list of people for a word with an "@".
    this.editor.fill(/[@#]/.test(message.getMessage()) && !markup.endsWith(' ') ? `${markup} ` : markup);
    this.editor.focusEnd();
  }

  leave(): void {
    const { edit } = this.state.intent;
    if (!edit) return;
    this.state.update({ edit: undefined });
    this.editor.fill(edit.markupBefore);
  }

  /** Something else begins, or the message is gone: words that were written for it stay, unless the server gets them. */
  end(isDeleted = false): void {
    const { intent, messageBeingSaved } = this.state;
    const isSaved = !isDeleted && intent.edit?.message === messageBeingSaved;
    if (this.editor.isChanged() && !isSaved) this.turnIntoText();
    else this.leave();
  }

  /** What was written comes after the text that was put aside. */
  turnIntoText(written = this.editor.getHtmlString()): void {
    const { edit } = this.state.intent;
    this.leave();
    if (edit && written) this.editor.fill(joinMarkup(this.editor.getHtmlString(), written));
  }

  /** Once its chat is closed, no draft holds it. */
  unfinished(): LeftEdit | undefined {
    const { edit } = this.state.intent;
    return edit && this.editor.isChanged()
      ? { message: copyOf(edit.message), markup: this.editor.getHtmlString() }
      : undefined;
  }

  resume({ message, markup, isDeleted }: LeftEdit): void {
    this.start(message);
    message.release();
    // The edit may have been saved since the chat was left.
    if (markup === this.editor.getHtmlString()) this.leave();
    else this.editor.fill(markup, true);
    if (isDeleted) this.end(true);
  }
}
