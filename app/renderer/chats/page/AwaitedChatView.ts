import { isFocusLost, leaveChat, takeFocus } from '../../components/focus';
import { BaseView, fill, View } from '../../components/view';
import type { AnyChat } from '../../records/chats';
import { chatListTranslations } from '../list/chatListTranslations';
import template from './AwaitedChatView.hbs';
import './AwaitedChatView.css';

interface Wish {
  record: AnyChat;
  open(): void;
  /** The open chat takes no letters meanwhile. */
  stay(): void;
  hasFailed?: boolean;
}

/**
 * A chat that the list lacks, from the user's wish to see it until it opens. Any later wish takes its place, and so does
 * going on in the chat that is still open: a slow answer would call the user away from there.
 */
@View({ className: 'awaited-chat', events: { 'click .js-retry': 'ask' } })
export class AwaitedChatView extends BaseView<undefined, { page: HTMLElement }> {
  declare private wish?: Wish;

  initialize(): void {
    const { page } = this.options;
    page.addEventListener('input', () => this.giveUp());
    page.addEventListener('mousedown', ({ target }) => {
      if (this.wish?.hasFailed && !this.el.contains(target as Node)) this.giveUp();
    });
  }

  get isAwaited(): boolean {
    return this.wish !== undefined;
  }

  /** Takes the record over, and releases it once it has been opened or given up. */
  fetch(record: AnyChat, open: () => void): void {
    this.giveUp();
    this.wish = { record, open, stay: leaveChat() };
    this.ask();
  }

  giveUp(): void {
    this.end()?.record.release();
  }

  ask(): void {
    const { wish } = this;
    if (!wish) return;
    this.show(wish, false);
    wish.record.fetch().then(
      () => {
        if (this.wish !== wish) return;
        this.end();
        wish.open();
        wish.record.release();
      },
      () => this.wish === wish && this.show(wish, true),
    );
  }

  remove(options?: unknown): this {
    this.giveUp();
    return super.remove(options);
  }

  private end(): Wish | undefined {
    const { wish } = this;
    this.wish = undefined;
    wish?.stay();
    fill(this.el, '');
    return wish;
  }

  private show(wish: Wish, hasFailed: boolean): void {
    wish.hasFailed = hasFailed;
    const { t } = chatListTranslations();
    fill(this.el, template({ hasFailed, failed: t('chat-failed'), tryAgain: t('try-again') }));
    // The button goes while its wish is carried out.
    if (hasFailed && isFocusLost()) takeFocus(this.$('.js-retry')[0]);
  }
}
