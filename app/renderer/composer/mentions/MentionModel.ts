import { ALL_USERS_MENTION } from '../../core/consts';
import { wordAtCaret } from '../editor/caret';
import { MentionUsersComponent } from './MentionUsersComponent';
import { type MentionOption, prepareOptions } from './mentionOptions';

/** The list of people is open exactly while the word at the caret begins with "@" and fits somebody. */
export class MentionModel {
  isMentionsAvailable = false;
  areMembersComing = () => false;
  private options: MentionOption[] = [];
  private list?: MentionUsersComponent;

  constructor(
    private readonly field: HTMLElement,
    private readonly holder: HTMLElement,
    private readonly onMentionsSelected: (person: MentionOption) => void,
  ) {}

  get isVisible(): boolean {
    return Boolean(this.list);
  }

  /** Members come page by page, and again after an outage, while somebody may be choosing among them. */
  updateOptions(members: MentionOption[]): void {
    const haveJustCome = this.options.length === 0 && document.activeElement === this.field;
    this.options = members;
    if (this.isVisible || haveJustCome) this.handleInputChange(true);
  }

  handleInputChange(keepsMark = false): void {
    const people = this.peopleFor(wordAtCaret(this.field)?.text);
    if (people.length > 0) this.showMentionsList(people, keepsMark);
    else this.closeMentionsList();
  }

  /** Nobody fits this word yet, but somebody may still come. */
  isAwaited(word: string): boolean {
    if (!this.isMentionsAvailable || !word.startsWith('@') || !this.areMembersComing()) return false;
    return this.peopleFor(word).every(({ _id }) => _id === ALL_USERS_MENTION._id);
  }

  /** What the open list does for this key of the field, if anything. */
  actionOfKey(key: string): (() => void) | undefined {
    const actions: Record<string, () => void> = {
      ArrowDown: () => this.list?.moveActiveRow(1),
      ArrowUp: () => this.list?.moveActiveRow(-1),
      Enter: () => this.list?.chooseActiveRow(),
      Escape: () => this.closeMentionsList(),
    };
    return actions[key];
  }

  closeMentionsList(): void {
    this.list?.remove();
    this.list = undefined;
  }

  private peopleFor(word?: string): MentionOption[] {
    if (!this.isMentionsAvailable || !word?.startsWith('@')) return [];
    return prepareOptions(this.options, word.slice(1).toLowerCase(), this.getFlatMentionedUserIds());
  }

  private getFlatMentionedUserIds(): string[] {
    const mentions = this.field.querySelectorAll<HTMLElement>('.text--highlight');
    return Array.from(mentions, ({ dataset }) => dataset.userid ?? ALL_USERS_MENTION._id);
  }

  private showMentionsList(people: MentionOption[], keepsMark: boolean): void {
    if (!this.list) {
      this.list = new MentionUsersComponent({ field: this.field, selected: this.onMentionsSelected });
      this.holder.append(this.list.render().el);
    }
    this.list.show(people, keepsMark);
  }
}
