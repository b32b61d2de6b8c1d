import { offlineManager } from '../../../connection/offline';
import { PagedCollection, type PageOptions } from '../../living';
import { exclusionParameters, type UserExclusions } from '../../users';
import { ContactModel } from '../record/ContactModel';

/** The organisation's users page by page, each with the summary of the private chat with them. */
export class ContactsCollection extends PagedCollection<ContactModel> {
  model = ContactModel;
  readonly excludeIds: readonly string[];
  readonly excludeRoomIds: readonly string[];

  constructor(contacts?: ContactModel[] | null, { excludeIds, excludeRoomIds }: UserExclusions = {}) {
    super(contacts ?? undefined);
    this.excludeIds = excludeIds ?? [];
    this.excludeRoomIds = excludeRoomIds ?? [];
  }

  url = (): string => `/user/list/${this.page}?${['history=1', ...exclusionParameters(this)].join('&')}`;

  /** By user: a contact's own `_id` is random, and a user whom two pages list is one contact. */
  modelId(attributes: { chatId?: string; _id?: string }): string | undefined {
    return attributes.chatId ?? attributes._id;
  }

  fetch(options?: PageOptions): JQueryXHR {
    const { length } = this;
    return super.fetch({ failed: () => offlineManager.handleSidebar(length), ...options });
  }
}
