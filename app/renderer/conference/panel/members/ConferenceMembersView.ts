/*
 * Shows the roster of a call as a list with group titles and a search, and keeps it current.
 * Changes in the groups and in isFetching go through showSoon to showMembers, which takes the rows
 * from rosterRows and hands them to the list. An update of the room is written into the roster and
 * comes back as events of its groups. showMembers needs the list that render creates, so the view
 * has to be rendered in the same step in which it is built.
 */
import { debounce } from 'underscore';
import { type ConferenceParticipantsModel, ROSTER_GROUPS, type RosterGroup } from '../../../call-engine';
import { SearchComponent, SearchInputModel } from '../../../components/controls/search';
import { BaseView, View } from '../../../components/view';
import { APP_EVENTS, channel, eventBus } from '../../../core/bus';
import type { RoomUpdate } from '../../../core/helpers';
import { localizationManager } from '../../../core/i18n';
import { PeopleListView } from '../../../groups';
import { ConferenceMemberView, type MemberRowOptions } from './ConferenceMemberView';
import conferenceMembersTemplate from './conferenceMembersTemplate.hbs';
import { type RosterRow, rosterRows } from './rosterRows';
import { takeRoomUpdate } from './takeRoomUpdate';

const CALL_REPEAT_PAUSE_MS = 30_000;

const TITLES: Record<RosterGroup, string> = {
  moderators: 'conference-admins',
  speakers: 'conference-speakers',
  innerOnline: 'connected-inner',
  link: 'connected-by-link',
  phone: 'connected-by-phone',
  notConnected: 'conference-nonConnected',
};

type Options = Omit<MemberRowOptions, 'roster'> & {
  /** Fetches the roster. */
  membersFetch(): void;
};

/** Everybody who belongs to the call, by role and by the way they are connected. It draws the roster and keeps nothing. */
@View({ className: 'info-panel-users info-panel-users--conference' })
export class ConferenceMembersView extends BaseView<ConferenceParticipantsModel, Options> {
  /**
   * Declared without a field of their own, so that no initial undefined can overwrite what
   * initialize has set while the base constructor runs.
   */
  declare private searchStr: string;
  declare private list: PeopleListView<RosterRow>;
  declare private showSoon: (() => void) & { cancel(): void };

  initialize(): void {
    this.searchStr = '';
    // One answer fills the groups one after another.
    this.showSoon = debounce(() => this.showMembers(), 0);
    for (const group of ROSTER_GROUPS) this.listenTo(this.model[group], 'update reset change:name', this.showSoon);
    this.listenTo(this.model, 'change:isFetching', this.showSoon);
    this.listenTo(channel('socket-channel'), APP_EVENTS.UPDATE_CHAT, this.handleChatConferenceUpdate);
    this.listenTo(eventBus, APP_EVENTS.CONFERENCE_CALL_REPEATED, this.handleCallRepeated);
  }

  render(): this {
    this.$el.html(conferenceMembersTemplate());
    const model = new SearchInputModel({
      onSearch: (text) => this.handleUsersSearch(text),
      onCancel: () => this.handleUsersSearch(''),
    });
    const field = new SearchComponent({ model, takesFocus: false });
    this.registerSubview('search', field);
    this.$('.js-search-members').append(field.render().el);

    this.list = new PeopleListView<RosterRow>({
      createRow: (row) => this.createRow(row),
      // The roster comes whole, so there are no further pages to ask for; a wish for more leads to
      // a fetch only as a new try after a failure.
      onMoreWanted: () => this.hasFailed && this.options.membersFetch(),
    });
    this.registerSubview('list', this.list);
    this.$el.append(this.list.el);

    // Asked for before the first draw: an empty roster that is not being fetched counts as failed,
    // and the list would open with that.
    this.options.membersFetch();
    this.showMembers();
    return this;
  }

  /**
   * Draws at once instead of through showSoon, so that the new rows are in place when the list
   * goes back to its top.
   */
  handleUsersSearch(text: string): void {
    this.searchStr = text;
    this.showMembers();
    this.list.el.scrollTo(0, 0);
  }

  handleChatConferenceUpdate(update: RoomUpdate): void {
    // The channel carries the updates of other rooms as well.
    if (update.roomID === this.model.roomID) takeRoomUpdate(this.model, update);
  }

  remove(options?: unknown): this {
    // A draw that is still waiting would otherwise run on a list that has been removed.
    this.showSoon.cancel();
    return super.remove(options);
  }

  /** The user alone is in the roster already. */
  private get hasFailed(): boolean {
    return !this.model.isFetching && this.model.getAllParticipants().length === 0;
  }

  private showMembers(): void {
    const rows = rosterRows(this.model, this.searchStr);
    // A fetch that runs while there are rows stays unseen: with 24 rows isLoading is false, and
    // the list is not replaced by a sign of loading.
    const isLoading = this.model.isFetching && rows.length === 0;
    this.list.show(rows, { isLoading, isSearch: Boolean(this.searchStr), hasFailed: this.hasFailed });
  }

  /**
   * A string is the name of a group and becomes a title. The plain object gives it the same el,
   * render and remove that a member's row has, so the list can treat both alike.
   */
  private createRow(row: RosterRow) {
    if (typeof row !== 'string') return new ConferenceMemberView({ ...this.options, model: row, roster: this.model });
    const el = document.createElement('li');
    el.className = 'conference-members__title';
    el.textContent = localizationManager.get(TITLES[row]);
    return { el, render() {}, remove: () => el.remove() };
  }

  /** Nobody is rung again while the last ringing may still go on. */
  private handleCallRepeated({ userId }: { userId?: string }): void {
    // The timer keeps the record and not the id, and removing the view does not stop it, so the
    // pause of 30 seconds ends even if the panel is closed meanwhile. For an unknown id both steps
    // do nothing.
    const member = this.model.getUser(userId ?? '');
    member?.set({ isCallRepeated: true });
    setTimeout(() => member?.set({ isCallRepeated: false }), CALL_REPEAT_PAUSE_MS);
  }
}
