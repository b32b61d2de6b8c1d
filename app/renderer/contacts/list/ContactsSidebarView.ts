/*
 * Holds the paged list of contacts and decides when the next page is asked for. PagedRowsView
 * calls back into fetchNextPage, the answer comes in through the collection's 'sync' event, and
 * handlePage notes whether the end is reached, which stops further requests. When the socket is
 * back, the people already listed are read again and a missing page is asked for.
 */
import { noop } from 'underscore';
import { BaseView, View } from '../../components/view';
import { channel, SOCKET_IS_BACK } from '../../core/bus';
import { CHAT_RENDER_DIRECTION, SEARCH_SIZE } from '../../core/consts';
import type { ContactModel, ContactsCollection } from '../../records/chats';
import { listOfAnswer } from '../../records/living';
import { followSearches, type SearchState } from '../rows/followSearches';
import { PagedRowsView } from '../rows/PagedRowsView';
import { ContactsListItemView } from './ContactsListItemView';
import contactsSidebarTemplate from './contactsSidebarTemplate.hbs';
import { contactsSidebarTranslations } from './contactsSidebarTranslations';

/** Everybody in the organisation. The page asks for the first page; this draws what is in sight and asks for more. */
@View({ tagName: 'section', className: 'contacts' })
export class ContactsSidebarView extends BaseView<undefined, { state: SearchState }> {
  /**
   * `declare` emits no field. The base constructor sets the collection and runs initialize, and a
   * real field could be reset to undefined after that.
   */
  declare collection: ContactsCollection;
  declare private isReachedToEnd?: boolean;
  declare private stopFollowingSearches?: () => void;

  initialize(): void {
    this.listenTo(this.collection, 'sync', this.handlePage);
    this.listenTo(channel('socket-channel'), SOCKET_IS_BACK, () => {
      // A failed refresh is dropped here, and the list goes on with what it has.
      this.collection.catchUp().catch(noop);
      if (this.collection.hasMissingPage) this.fetchNextPage();
    });
    this.listenTo(this.options.state, 'change:activeRoomID', () =>
      this.getSubview<PagedRowsView<ContactModel>>('rows')?.renderRows(),
    );
  }

  render(): this {
    const { t } = contactsSidebarTranslations();
    const title = t('sidebar-contacts');
    this.removeSubviews();
    // The former follower is let go before a new one is set, or a second render would leave two on
    // the shared search state.
    this.stopFollowingSearches?.();
    this.$el.html(contactsSidebarTemplate({ title, noConnection: t('no-connection-contacts') }));
    const rows = new PagedRowsView<ContactModel>({
      el: this.$('.js-scroll')[0],
      collection: this.collection,
      order: this.collection,
      createRow: (model) => new ContactsListItemView({ model }),
      fetchNextPage: () => this.fetchNextPage(),
      // Passed as a function because the answer changes after this render.
      hasReachedEnd: () => Boolean(this.isReachedToEnd),
      texts: { title, noRows: t('no-contacts'), pageFailed: t('page-failed'), tryAgain: t('try-again') },
      listClass: 'contacts-list--address-book js-contacts',
    });
    this.setSubview('rows', rows.render());
    this.stopFollowingSearches = followSearches(this.options.state, (shown) =>
      this.$el.toggleClass('contacts--hidden', shown !== 'list'),
    );
    return this;
  }

  fetchNextPage(): void {
    if (this.isReachedToEnd || this.collection.isFetching) return;
    // `remove: false` keeps the pages loaded so far; a plain fetch would drop the contacts that
    // are not in this answer.
    this.collection.incrementPage().fetch({ remove: false, direction: CHAT_RENDER_DIRECTION.APPEND });
  }

  remove(options?: unknown): this {
    // The search state comes from outside and may outlive this view, so it must not keep calling
    // into it.
    this.stopFollowingSearches?.();
    return super.remove(options);
  }

  private handlePage(source: unknown, answer: unknown): void {
    // A contact's own requests are heard here too.
    if (source !== this.collection) return;
    // A short first page does not count as the end, so a second one is still asked for. An empty
    // page 3 ends the list; a page 1 with three people does not.
    this.isReachedToEnd = this.collection.page > 1 && listOfAnswer(answer).length < SEARCH_SIZE.maxNumber;
  }
}
