/*
 * Loads a room's join requests page by page, optionally by keyword, and keeps the selection apart
 * from the rows so that it outlives them. `fetch` derives the next page from the number of loaded
 * rows, `parse` drops those that went meanwhile, and an answer that may have skipped some is asked
 * for again. New and departed requests enter through `takeNewRequest` and
 * `removeModelsWithSelection`.
 */
import type Backbone from 'backbone';
import { safePath } from '../../../connection/rest';
import { getChatIdFromRoomID } from '../../../core/helpers';
import { LivingRecords, listOfAnswer, PagedCollection, type PageOptions, unsentRequest } from '../../living';
import { type AccessRequest, type AccessRequestEvent, AccessRequestModel } from './AccessRequestModel';

type Requests = (AccessRequestModel | AccessRequest)[];

/** By `roomID`. */
export const livingRequestLists = new LivingRecords<AccessRequestsCollection>();

/** The loaded requests to join one room, and which of the room's requests, loaded or not, are chosen. */
export class AccessRequestsCollection extends PagedCollection<AccessRequestModel> {
  override model = AccessRequestModel;
  readonly roomID: string;
  searchString?: string;
  isReachedToEnd = false;
  isSelectAll = false;
  /** The selected requests; while `isSelectAll` is set, those that are left out. */
  selectedModels: { _id: string; name?: string }[] = [];
  /** Gone since the page was asked for, which may still name them. */
  private readonly goneIds = new Set<unknown>();

  constructor(requests: Requests | null, { roomID }: { roomID: string }) {
    // `super()` gets no rows because this class's fields, `model` among them, are set only after
    // it returns.
    super();
    this.size = 12;
    this.roomID = roomID;
    if (requests) this.reset(requests, { silent: true });
    this.on('add', this.restoreSelection);
    this.on('change:selected', this.noteSelection);
    livingRequestLists.file(this, roomID);
  }

  override url = (): string => {
    const path = safePath`/request/list/room/${getChatIdFromRoomID(this.roomID) ?? ''}`;
    const search = this.searchString ? `&keyword=${encodeURIComponent(this.searchString)}` : '';
    return `${this.apiRoot}${path}?page=${this.page}&size=${this.size}${search}`;
  };

  override parse(answer: unknown): object[] {
    // Where a gap is possible the whole answer is discarded: its rows would raise `length` and
    // move the next page past the skipped ones. On page 1 only the gone ids are taken out.
    return this.mayLeaveGap ? [] : listOfAnswer(answer).filter(({ _id }) => !this.goneIds.has(_id));
  }

  override fetch(options: PageOptions = {}): JQueryXHR {
    return this.isFetching || this.isReachedToEnd ? unsentRequest() : this.fetchPage(options);
  }

  fetchBySearch({ searchStr, ...options }: PageOptions & { searchStr?: string }): JQueryXHR {
    // This must come first: it ends a running load, which would keep `fetch` from sending, and it
    // also empties `searchString`, so the new text is set afterwards.
    this.clearRequests();
    this.searchString = searchStr;
    return this.fetch(options);
  }

  clearRequests(): void {
    this.forgetPages();
    // Removing rows leaves `selectedModels` as it is, so `restoreSelection` can give them their
    // old state when they are loaded again.
    this.remove(this.models);
  }

  override reset(requests?: Requests, options?: Backbone.Silenceable): AccessRequestModel[] {
    this.forgetPages();
    return super.reset(requests, options);
  }

  resetPage(): void {
    this.startOver();
  }

  resetSearchStr(): void {
    this.searchString = undefined;
  }

  setSelectAll(isSelectAll: boolean): void {
    if (isSelectAll === this.isSelectAll) return;
    this.isSelectAll = isSelectAll;
    this.selectedModels = [];
  }

  toggleAllModelsSelection(isSelected: boolean): void {
    // To choose everything, call `setSelectAll(true)` first: ticks then agree with the mode and
    // `noteSelection` lists none of them.
    for (const request of this.models) request.toggleSelection(isSelected);
  }

  modelAlreadySelected(requestId: unknown): boolean {
    return this.selectedModels.some(({ _id }) => _id === requestId);
  }

  removeModelsWithSelection(requestIds: readonly string[]): void {
    for (const id of requestIds) this.goneIds.add(id);
    this.selectedModels = this.selectedModels.filter(({ _id }) => !requestIds.includes(_id));
    // An id that isn't loaded gives an empty array, which `flatMap` skips.
    this.remove(requestIds.flatMap((id) => this.get(id) ?? []));
    this.trigger('change:selectedItems');
  }

  takeNewRequest(event: AccessRequestEvent): void {
    const search = this.searchString?.toLowerCase();
    const isFound = (text: unknown) => !search || (typeof text === 'string' && text.toLowerCase().includes(search));
    // Without a search every event that has a `joinRequestId` passes. Under one, name or login
    // must contain the text in any case: `A&b` finds `xa&B` but not `ab`.
    if (!event.joinRequestId || ![event.user?.name, event.user?.login].some(isFound)) return;
    const options = { at: 0, prepend: true };
    this.add({ ...event, _id: event.joinRequestId }, options);
  }

  override release(): void {
    livingRequestLists.drop(this);
    super.release();
  }

  private fetchPage(options: PageOptions): JQueryXHR {
    this.goneIds.clear();
    this.turnToFirstUnloaded();
    return super.fetch({
      ...options,
      remove: false,
      success: (requests, answer, sent) => {
        // Say 12 loaded rows led to page 2 and 3 of them went meanwhile: the 9 left lead back to
        // page 1. The caller's `success` waits for the answer that is kept.
        if (this.mayLeaveGap) return void this.fetchPage(options);
        // Counts the answer before gone ids are filtered out: 12 rows with one dropped are still a
        // full page, 11 sent rows are the last.
        this.isReachedToEnd = listOfAnswer(answer).length < this.size;
        this.turnToFirstUnloaded();
        // Only a complete listing without a search shows that a selected id is gone; under a
        // search it may merely not match.
        if (this.isReachedToEnd && !this.searchString) this.keepSelectionOfListed();
        options.success?.(requests, answer, sent);
      },
    });
  }

  /** Requests went while a later page was on its way: it may begin further on than the loaded ones end. */
  private get mayLeaveGap(): boolean {
    return this.page > 1 && this.goneIds.size > 0;
  }

  /** Every answered request shifts the server's pages, so counting pages would leave others unlisted. */
  private turnToFirstUnloaded(): void {
    // With a size of 12, 12 rows give page 2 and 9 give page 1. Rows that come a second time
    // aren't doubled, as Backbone matches them by id.
    this.page = Math.floor(this.length / this.size) + 1;
  }

  private forgetPages(): void {
    this.abortRequest();
    this.resetPage();
    this.resetSearchStr();
    this.isReachedToEnd = false;
  }

  /** Whoever went during an outage is in no event, and in no row that could be unticked. */
  private keepSelectionOfListed(): void {
    this.selectedModels = this.selectedModels.filter(({ _id }) => this.get(_id));
    this.trigger('change:selectedItems');
  }

  private restoreSelection(request: AccessRequestModel): void {
    // Silent, or `noteSelection` would write back what was just read. Under `isSelectAll` a listed
    // id gives `true !== true`, so its row arrives unticked.
    request.set({ selected: this.isSelectAll !== this.modelAlreadySelected(request.id) }, { silent: true });
  }

  private noteSelection(request: AccessRequestModel): void {
    const _id = String(request.id);
    const others = this.selectedModels.filter((entry) => entry._id !== _id);
    // Listed are the rows that differ from the mode. The old entry was filtered out above, so an
    // id is never listed twice.
    const isListed = request.isSelected() !== this.isSelectAll;
    this.selectedModels = isListed ? [...others, { _id, name: request.get('user')?.name }] : others;
    this.trigger('change:selectedItems');
  }
}
