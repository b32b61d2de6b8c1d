import type { ChatModel } from '../../records/chats';
import { roomDrafts } from '../drafts/roomDrafts';
import { joinMarkup, readMarkup } from '../editor/WrittenText';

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

  /** None when other words have taken its place, or another device has changed the draft. */
  homeOf(markup: string): ChatModel | undefined {
    return markup.startsWith(this.markup) ? this.home : undefined;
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
    const isAtHome = this.homeOf(markup) || (this.home && this.markup.startsWith(markup));
    return joinMarkup(this.markupAside, !isAtHome && markup);
  }
}
