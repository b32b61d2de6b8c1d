import { offlineManager } from '../../../connection/offline';
import { type RequestHandle, UNTIL_ANSWERED } from '../../../connection/rest';
import { SEARCH_SIZE } from '../../../core/consts';
import { PagedCollection, type PageOptions } from '../../living';
import { exclusionParameters, type UserExclusions } from '../../users';
import { ContactModel } from '../record/ContactModel';
import { keepPeopleNews, withPeopleNews } from '../record/peopleNews';

/** The organisation's users page by page, each with the summary of the private chat with them. */
export class ContactsCollection extends PagedCollection<ContactModel> {
  model = ContactModel;
  readonly excludeIds: readonly string[];
  readonly excludeRoomIds: readonly string[];
  private catchUps = 0;

  constructor(contacts?: ContactModel[] | null, { excludeIds, excludeRoomIds }: UserExclusions = {}) {
    super(contacts ?? undefined);
    this.excludeIds = excludeIds ?? [];
    this.excludeRoomIds = excludeRoomIds ?? [];
  }

  url = (): string => this.urlOf(this.page);

  /** By user: a contact's own `_id` is random, and a user whom two pages list is one contact. */
  modelId(attributes: { chatId?: string; _id?: string }): string | undefined {
    return attributes.chatId ?? attributes._id;
  }

  fetch(options: PageOptions = {}): JQueryXHR {
    const { length } = this;
    return super.fetch(
      withPeopleNews({ failed: () => offlineManager.handleSidebar(length), ...options } as PageOptions),
    );
  }

  /** Reads the pages so far again, for who has come and gone while the line was down. A refusal leaves the rest as it is. */
  async catchUp(): Promise<void> {
    // The page that is on its way may have left the server before the news.
    if (this.isFetching) {
      this.once('change:isFetching', () => this.catchUp().catch(() => {}));
      return;
    }
    const { page: lastPage } = this;
    const run = ++this.catchUps;
    for (let page = 1; page <= lastPage && this.length > 0; page++) {
      const tellPeopleNews = keepPeopleNews();
      try {
        const request = this.sync('read', this, { ...UNTIL_ANSWERED, url: this.urlOf(page) });
        const answer = await (request as unknown as RequestHandle);
        // The line has been down again since: a later answer knows better.
        if (run !== this.catchUps) return;
        this.set(answer as never, { parse: true, add: false, remove: false });
      } finally {
        tellPeopleNews();
      }
    }
  }

  /** Another section shows. The first page goes on following its people, and stands there at once when theirs comes back. */
  pause(): void {
    this.abortRequest();
    this.catchUps++;
    if (this.length > SEARCH_SIZE.maxNumber) this.reset(this.models.slice(0, SEARCH_SIZE.maxNumber), { silent: true });
  }

  /** Its section shows again. The first page comes anew, and takes the place of what was known. */
  resume(): void {
    this.startOver();
    this.fetch();
  }

  private urlOf(page: number): string {
    return `/user/list/${page}?${['history=1', ...exclusionParameters(this)].join('&')}`;
  }
}
