import { listPreloaderItemTemplate } from '../../components/controls/list-loader';
import { RowWindow } from '../../components/row-window';
import { BaseView, View } from '../../components/view';
import { offlineManager } from '../../connection/offline';
import { CHAT_RENDER_DIRECTION, SEARCH_SIZE } from '../../core/consts';
import { Event } from '../../core/mvc';
import type { ContactModel, ContactsCollection } from '../../records/chats';
import { listOfAnswer } from '../../records/living';
import { followSearches, type SearchState } from '../rows/followSearches';
import { ContactsListItemView } from './ContactsListItemView';
import contactsSidebarTemplate from './contactsSidebarTemplate.hbs';
import { contactsSidebarTranslations } from './contactsSidebarTranslations';

/** Everybody in the organisation. The page asks for the first page; this draws what is in sight and asks for more. */
@View({ tagName: 'section', className: 'contacts' })
export class ContactsSidebarView extends BaseView<undefined, { state: SearchState }> {
  declare collection: ContactsCollection;
  declare private rows?: RowWindow<ContactModel>;
  declare private hasPageCome?: boolean;
  declare private isReachedToEnd?: boolean;
  declare private stopFollowingSearches?: () => void;

  initialize(): void {
    this.listenTo(this.collection, {
      'update reset': () => this.rows?.update(),
      'change:isFetching': this.handleFetching,
      sync: this.handlePage,
    });
    this.listenTo(this.options.state, 'change:activeRoomID', () => this.rows?.renderRows());
  }

  render(): this {
    const { t } = contactsSidebarTranslations();
    this.release();
    this.$el.html(
      contactsSidebarTemplate({
        title: t('sidebar-contacts'),
        noConnection: t('no-connection-contacts'),
        noContacts: t('no-contacts'),
        pageFailed: t('page-failed'),
        tryAgain: t('try-again'),
      }),
    );
    this.rows = new RowWindow<ContactModel>(
      this.$('.js-scroll')[0] as HTMLElement,
      this.$('.js-contacts')[0] as HTMLElement,
      this.collection,
      (model) => new ContactsListItemView({ model }),
      () => this.fetchNextPage(),
    );
    this.rows.update();
    this.stopFollowingSearches = followSearches(this.options.state, (shown) =>
      this.$el.toggleClass('contacts--hidden', shown !== 'list'),
    );
    return this;
  }

  @Event('click .js-retry')
  fetchNextPage(): void {
    if (this.isReachedToEnd || this.collection.isFetching || offlineManager.showStatus) return;
    this.collection.incrementPage().fetch({ remove: false, direction: CHAT_RENDER_DIRECTION.APPEND });
  }

  remove(options?: unknown): this {
    this.release();
    return super.remove(options);
  }

  private handlePage(source: unknown, answer: unknown): void {
    // A contact's own requests are heard here too.
    if (source !== this.collection) return;
    this.hasPageCome = true;
    this.isReachedToEnd = this.collection.page > 1 && listOfAnswer(answer).length < SEARCH_SIZE.maxNumber;
  }

  private handleFetching(isFetching: boolean): void {
    if (isFetching) this.hasPageCome = false;
    this.$('.js-loading').html(isFetching ? listPreloaderItemTemplate({}) : '');
    this.$('.js-page-failed').prop('hidden', isFetching || this.hasPageCome || offlineManager.showStatus);
    this.$('.js-no-contacts').prop('hidden', !this.isReachedToEnd || this.collection.length > 0);
    // A window that is taller than the pages so far is never scrolled.
    if (this.hasPageCome) queueMicrotask(() => this.rows?.isEndInSight && this.fetchNextPage());
  }

  private release(): void {
    this.stopFollowingSearches?.();
    this.rows?.remove();
    this.rows = undefined;
  }
}
