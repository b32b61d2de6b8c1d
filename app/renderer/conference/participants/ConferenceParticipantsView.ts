import { throttle } from 'underscore';
import type {
  ConferenceMemberModel,
  ConferenceMembersCollection,
  ConferenceModel,
  ConferenceStateModel,
} from '../../call-engine';
import { BaseView, View } from '../../components/view';
import { APP_EVENTS, channel, eventBus } from '../../core/bus';
import { Event } from '../../core/mvc';
import conferenceParticipantsTemplate from './conferenceParticipantsTemplate.hbs';
import { MemberInfos } from './MemberInfos';
import { bitrateCapOf, layoutOf, pageSizeOf, settleStart } from './pages';
import { participantsTexts } from './participantsTexts';
import { chooseMember, selectedMember, selectMember, sendsPicture, sendsScreen, unselectMembers } from './selection';
import { TileLayout } from './TileLayout';
import { ConferenceParticipantView } from './tile/ConferenceParticipantView';
import { limitVideo } from './tile/limitVideo';
import './conferenceParticipants.css';

interface GridOptions {
  members: ConferenceMembersCollection;
  /** The media session's conference. */
  conference: { id: string };
  state: ConferenceStateModel;
  isHideUsersWithoutAudioVideo?: boolean;
}

const RENDER_PAUSE_MS = 300;
const LIST_AWAY = 'conference-window__container--toggle';

function sendsAnything(member: ConferenceMemberModel): boolean {
  const participant = member.get('participant');
  return Boolean(
    participant?.isStreamingAudio() ||
      participant?.isStreamingVideo() ||
      participant?.isStreamingSecondaryAudio() ||
      participant?.isStreamingSecondaryVideo(),
  );
}

/**
 * The pages of tiles. Events only say that something is new; the next render makes the tiles equal the page, whatever
 * has happened in between, so that two hundred people who fall silent at once cost two renders.
 */
@View({ className: 'conference-participants__users-list-wrapper' })
export class ConferenceParticipantsView extends BaseView<ConferenceModel, GridOptions> {
  /** The members of the page, in its order. */
  declare participants: Map<unknown, ConferenceMemberModel>;
  /** The tiles, by the member's id. */
  declare subviews: Map<string, ConferenceParticipantView>;
  declare startIndex: number;
  declare private shownIds: Set<unknown>;
  declare private isEmpty?: boolean;
  declare private layout?: TileLayout;
  declare private infos: MemberInfos;
  declare private showParticipantsOnPage: ReturnType<typeof throttle<() => void>>;

  initialize(): void {
    const { members, conference, state } = this.options;
    this.infos = new MemberInfos(conference.id);
    this.shownIds = new Set();
    this.showParticipantsOnPage = throttle(() => this.renderPage(), RENDER_PAUSE_MS);
    this.goTo(0);

    this.listenTo(members, 'add remove reset', this.showParticipantsOnPage);
    this.listenTo(members, 'change:selected', () => {
      this.limitSelected();
      this.requestInfos();
    });
    this.listenTo(state, 'change:isFullVideo', this.limitSelected);
    this.listenTo(state, 'change:isMosaicVideo', this.toggleMosaicVideo);
    this.listenTo(
      channel('app-channel'),
      APP_EVENTS.CONFERENCE_PARTICIPANT_MEDIA_CHANGE,
      this.handleParticipantMediaChange,
    );
  }

  get pageSize(): number {
    return pageSizeOf(this.isMosaic);
  }

  render(): this {
    const { t } = participantsTexts();
    const text = { participants: t('participants'), previousPage: t('previous-page'), nextPage: t('next-page') };
    this.$el.html(conferenceParticipantsTemplate({ text }));
    this.layout = new TileLayout(this.list);
    this.$el.toggleClass('conference-participants--mosaic', this.isMosaic);
    this.showList(!this.$container.hasClass(LIST_AWAY));
    this.showParticipantsOnPage();
    return this;
  }

  @Event('click .js-next-page')
  renderNextPage(): void {
    this.turnTo(this.startIndex + this.pageSize);
  }

  @Event('click .js-prev-page')
  renderPrevPage(): void {
    this.turnTo(this.startIndex - this.pageSize);
  }

  @Event('click .js-user-list-switch')
  userListToggle(): void {
    this.showList(this.$container.hasClass(LIST_AWAY));
  }

  toggleMosaicVideo(): void {
    this.$el.toggleClass('conference-participants--mosaic', this.isMosaic);
    if (this.isMosaic) this.showList(true);
    this.turnTo(0);
  }

  /** The window polls who is heard. */
  toggleMemberActiveClass(memberId: string, isTalking: boolean): void {
    this.subviews.get(memberId)?.toggleTalking(isTalking);
  }

  remove(): this {
    this.showParticipantsOnPage.cancel();
    this.layout?.stop();
    return super.remove();
  }

  private get isMosaic(): boolean {
    return Boolean(this.options.state.get('isMosaicVideo'));
  }

  /** Listeners of a conference, and others where the room wants it, have no tile until they send something. */
  private get hidesSilent(): boolean {
    return this.model.isConferenceCall() || Boolean(this.options.isHideUsersWithoutAudioVideo);
  }

  /** The user, and whoever sends no picture, are shown large only for want of others. */
  private get isBetterThere(): boolean {
    const { members } = this.options;
    const selected = selectedMember(members);
    // Of several screens the latest is shown. Its sharing sees to that.
    if (!selected || selected.get('isPinned') || members.some(sendsScreen)) return false;
    const hasPicture = (member: ConferenceMemberModel) => !member.isMe() && sendsPicture(member.get('participant'));
    return selected.isMe() || (!hasPicture(selected) && members.some(hasPicture));
  }

  private get list(): HTMLElement {
    return this.$('.js-conference-participants')[0] as HTMLElement;
  }

  private get $container(): JQuery {
    return this.$el.closest('.conference-window__container');
  }

  private showList(isShown: boolean): void {
    this.$container.toggleClass(LIST_AWAY, !isShown);
    this.$('.js-user-list-switch').attr('aria-expanded', String(isShown));
  }

  private handleParticipantMediaChange(member: ConferenceMemberModel): void {
    const changesPages = this.hidesSilent && this.shownIds.has(member.id) !== sendsAnything(member);
    if (changesPages || this.isBetterThere) this.showParticipantsOnPage();
  }

  private goTo(start: number): void {
    this.startIndex = start;
    // Or the next render would stay with the people of the page that is left.
    this.participants = new Map();
  }

  private turnTo(start: number): void {
    this.goTo(start);
    this.showParticipantsOnPage.cancel();
    this.renderPage();
  }

  private renderPage(): void {
    const selected = selectedMember(this.options.members);
    const wasShown = this.shownIds.has(selected?.id);
    const shown = this.shownMembers();
    const page = this.choosePage(shown);
    this.toggleInfo(this.hidesSilent && shown.length === 0);
    this.options.state.set({ maxVideoBitrate: bitrateCapOf(page.length) });
    if (!selected || this.isBetterThere || (wasShown && !this.shownIds.has(selected.id))) this.chooseSelected(page);
    this.renderTiles(page);
    this.limitSelected();
    this.toggleNavigationArrows(shown.length);
    this.requestInfos();
  }

  /** Of the page, and of whoever is or may be shown large: they may be on another one, or have no tile. */
  private requestInfos(): void {
    const large = this.options.members.filter((member) => member.isMe() || Boolean(member.get('selected')));
    this.infos.request([...new Set([...this.participants.values(), ...large])]);
  }

  /** Their tile does that as well, but may be on another page. */
  private limitSelected(): void {
    limitVideo(selectedMember(this.options.members), this.options.state);
  }

  private shownMembers(): ConferenceMemberModel[] {
    const { hidesSilent } = this;
    const shown = this.options.members.filter((member) =>
      hidesSilent ? sendsAnything(member) : Boolean(member.get('participant')),
    );
    this.shownIds = new Set(shown.map(({ id }) => id));
    return shown;
  }

  /** When somebody before the page has gone, the page keeps its people. */
  private choosePage(shown: ConferenceMemberModel[]): ConferenceMemberModel[] {
    const firstOfPage = shown.findIndex(({ id }) => this.participants.has(id));
    const start = firstOfPage === -1 ? this.startIndex : Math.min(this.startIndex, firstOfPage);
    this.startIndex = settleStart(start, shown.length, this.pageSize);
    const page = shown.slice(this.startIndex, this.startIndex + this.pageSize);
    this.participants = new Map(page.map((member) => [member.id, member]));
    return page;
  }

  private toggleInfo(isEmpty: boolean): void {
    if (isEmpty && !this.isMosaic) eventBus.trigger(APP_EVENTS.CALL_TOOLS_TOGGLE_MOSAIC, true);
    if (isEmpty === this.isEmpty) return;
    this.isEmpty = isEmpty;
    this.$('.js-conference-info').toggleClass('conference-participants__placeholder--active', isEmpty);
    channel('app-channel').trigger(APP_EVENTS.IS_VISIBLE_CONFERENCE_PARTICIPANTS, isEmpty);
  }

  /** Only for want of anybody better: whoever was pinned stays, until they leave or lose their place on the pages. */
  private chooseSelected(page: ConferenceMemberModel[]): void {
    const { members } = this.options;
    const member = chooseMember(members, page);
    if (member) {
      selectMember(members, member);
    } else {
      unselectMembers(members);
      // Whoever was shown large may have left the call.
      members.trigger('select:nobody');
    }
  }

  private renderTiles(page: ConferenceMemberModel[]): void {
    // First those that go: their places at the media service are used again.
    for (const [id, tile] of this.subviews) {
      if (this.participants.get(tile.model.id) === tile.model) continue;
      this.subviews.delete(id);
      tile.remove();
    }
    let last: Element | undefined;
    for (const member of page) {
      const tile = this.subviews.get(String(member.id)) ?? this.appendParticipant(member, last);
      last = tile.el;
    }
    this.handleParticipantCount();
  }

  /** A tile that stands never moves: its picture would stop. */
  private appendParticipant(member: ConferenceMemberModel, last?: Element): ConferenceParticipantView {
    const { state } = this.options;
    const tile = new ConferenceParticipantView({ model: member, conference: this.model, state });
    this.subviews.set(String(member.id), tile);
    tile.render();
    if (last) last.after(tile.el);
    else this.list.prepend(tile.el);
    return tile;
  }

  private handleParticipantCount(): void {
    const block = 'conference-participants__participants';
    this.$(`.${block}`).attr('class', `${block} ${block}--${layoutOf(this.subviews.size)}`);
    this.layout?.fit(this.subviews.size);
  }

  private toggleNavigationArrows(shownCount: number): void {
    this.$('.js-next-page').toggleClass('hidden', this.startIndex + this.pageSize >= shownCount);
    this.$('.js-prev-page').toggleClass('hidden', this.startIndex === 0);
  }
}
