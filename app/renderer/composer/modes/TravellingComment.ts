import type { ChatModel } from '../../records/chats';
import { roomDrafts } from '../drafts/roomDrafts';
import { joinMarkup, readMarkup } from '../editor/WrittenText';

/** How many letters at both ends of a text are still there. */
function leftLength(text: string, changed: string): number {
  const most = Math.min(text.length, changed.length);
  let before = 0;
  while (before < most && text[before] === changed[before]) before++;
  let behind = 0;
  while (behind < most - before && text.at(-1 - behind) === changed.at(-1 - behind)) behind++;
  return before + behind;
}

/**
 * A forward's comment that was begun in another chat. It stays the draft of that one until it has been sent: there it grows
 * while it is written on here, and there it is when the forward ends or waits. What the field held before stands aside.
 */
export class TravellingComment {
  constructor(
    private text: string,
    /** As the field showed it when it came. */
    private readonly markup: string,
    public markupAside: string,
    private home?: ChatModel,
  ) {}

  /**
   * None when other words have taken its place, or another device has changed the draft. Half of it may be rewritten. What
   * has only been deleted here is still wanted at home.
   */
  homeOf(markup: string): ChatModel | undefined {
    const { length } = this.markup;
    const left = leftLength(this.markup, markup);
    const isRewritten = left < markup.length && left * 2 >= length;
    return left === length || isRewritten ? this.home : undefined;
  }

  follow(markup: string): void {
    const home = this.homeOf(markup);
    if (!home) return;
    const written = readMarkup(markup, home.roomID ?? '');
    if (roomDrafts.of(home).followComment(this.text, written)) this.text = written.message;
    else this.home = undefined;
  }

  handleSent(markup: string): void {
    const home = this.homeOf(markup);
    if (home) roomDrafts.of(home).followComment(this.text);
  }

  /** What belongs to the chat that it has come to. */
  withoutIt(markup: string): string {
    const isAtHome = this.homeOf(markup) || (this.home && leftLength(this.markup, markup) === markup.length);
    return joinMarkup(this.markupAside, !isAtHome && markup);
  }
}
