/*
 * Draws one person of the call as a list row, opens a menu for that person and offers to ring
 * whoever is not there. It gives PersonRowView the name, the description, the end of the row and
 * the marks. Whether somebody is connected and who is looking is read from the shared roster at
 * each use, so the answers follow a person from group to group. Changes of the model redraw just
 * the marks or the call button; a full render follows when the person is added to a group.
 */
import type {
  ConferenceModel,
  ConferenceParticipantModel,
  ConferenceParticipantsModel,
  ConferenceStateModel,
} from '../../../call-engine';
import { ROSTER_GROUPS } from '../../../call-engine';
import { View } from '../../../components/view';
import { loginUserManager } from '../../../connection/session';
import { socketIOManager } from '../../../connection/socket';
import { checkStatusAdmin, checkStatusSpeaker, getChatIdFromRoomID } from '../../../core/helpers';
import { localizationManager } from '../../../core/i18n';
import { Event } from '../../../core/mvc';
import { getDisplayedUserStatus, loadMemberMenuView, PersonRowView } from '../../../groups';
import { USER_TYPE } from '../../../records/users';
import conferenceMemberTemplate from './conferenceMemberTemplate.hbs';
import { memberMarks } from './memberMarks';
import marksTemplate from './memberMarks.hbs';

export interface MemberRowOptions {
  roster: ConferenceParticipantsModel;
  conference: ConferenceModel;
  conferenceState: ConferenceStateModel;
}

/** Somebody who belongs to the call. The menu is worked out at the click, from the records as they are then. */
@View({ tagName: 'li', className: 'group-member conference-member' })
export class ConferenceMemberView extends PersonRowView<MemberRowOptions, ConferenceParticipantModel> {
  initialize(): void {
    super.initialize();
    this.$el.on('contextmenu', (event) => this.activate(event));
    this.listenTo(this.model, {
      'change:media change:screenShared change:docSharingId change:handRaisedAt change:isTempSpeaker change:userStatus':
        this.showRole,
      // Somebody who joins or leaves goes from one group to another, and keeps the row.
      add: this.render,
      'change:isCallRepeated': this.showCallBack,
    });
  }

  /**
   * The call button is part of what super.render draws, so showCallBack has to come after it.
   */
  render(): this {
    this.el.id = `member-${this.model.id}`;
    super.render();
    this.showCallBack();
    return this;
  }

  @Event('click .js-call-back')
  callBack(event: JQuery.TriggeredEvent): void {
    // Keeps the click from the handlers of the row itself and of whatever lies around it.
    event.stopPropagation();
    const conferenceId = this.options.conferenceState.get('confId');
    // The row marks nothing here. The button goes once CONFERENCE_CALL_REPEATED arrives and the
    // members view sets isCallRepeated.
    socketIOManager.emit('conference_repeat_call', { operationId: Date.now(), conferenceId, userId: this.model.id });
  }

  protected getName(): string {
    // The user's own row reads "(Me) Anna Lindgren", for example; other rows have the plain name.
    return this.isOwn ? `(${localizationManager.get('me')}) ${super.getName()}` : super.getName();
  }

  /** Whoever is here was not "last seen" at some time. A guest's login or number still tells who it is. */
  protected getUserDesc(): string {
    const isColleagueHere = this.isConnected && this.model.get('type') === USER_TYPE.DEFAULT;
    return isColleagueHere ? '' : getDisplayedUserStatus(this.model.attributes);
  }

  protected drawEnd(): string {
    return conferenceMemberTemplate({ callLabel: localizationManager.get('conference-repeat') });
  }

  protected showRole(): void {
    // Draws all marks anew from the current attributes, so no mark has to be taken away by itself.
    const marks = memberMarks(this.model.attributes, this.isConnected);
    this.$('.js-member-marks').html(marksTemplate({ marks }));
  }

  protected async activate(event: JQuery.TriggeredEvent): Promise<void> {
    // Both calls must stand before the await. By the time the menu's code is loaded the event is
    // over, and the browser would have opened its own menu.
    event.preventDefault();
    event.stopPropagation();
    const GroupMembersMenuView = await loadMemberMenuView();
    // The row may have left the page while the menu's code was loading; then there is nothing to
    // attach a menu to.
    if (!this.el.isConnected) return;
    const { model, options } = this;
    const { media, screenShared, docSharingId } = model.attributes;
    // A function rather than a value: the two checks below ask for the viewer's status when they
    // are called, so a role that changes under an open menu counts.
    const getCurrentUser = () => this.viewer;
    const menu = new GroupMembersMenuView({
      model,
      event,
      $targetEl: this.$el,
      isActiveConference: true,
      isConference: options.conference.isConferenceCall(),
      confId: options.conferenceState.get('confId'),
      chatId: getChatIdFromRoomID(options.conference.get('roomID')) ?? '',
      conferenceState: options.conferenceState,
      userConnectionState: ROSTER_GROUPS.find((group) => options.roster[group].has(model)),
      isCallRepeated: model.get('isCallRepeated'),
      mediaState: { micro: media?.audio, camera: media?.video, screenShared, docSharingId },
      getCurrentUser,
      checkCurrentUserAdmin: () => checkStatusAdmin(getCurrentUser()?.getUserStatus()),
      checkCurrentUserSpeaker: () => checkStatusSpeaker(getCurrentUser()?.getUserStatus()),
    });
    // The former menu goes before the new one takes its name, so a second click does not leave two
    // open.
    this.removeSubview('menu');
    this.registerSubview('menu', menu.render());
  }

  private get isOwn(): boolean {
    return this.model.id === loginUserManager.getUserId();
  }

  /**
   * Asks one group instead of all the others, so a person who is in no group counts as connected
   * too.
   */
  private get isConnected(): boolean {
    return !this.options.roster.notConnected.has(this.model);
  }

  /**
   * Undefined as long as the user is not in the roster, which is why the checks in the menu use
   * optional calls.
   */
  private get viewer(): ConferenceParticipantModel | undefined {
    return this.options.roster.getUser(loginUserManager.getUserId() ?? '');
  }

  /**
   * In a call that is not a conference everybody may ring; in a conference an administrator may.
   * Even then the button stays hidden for the user's own row, for somebody connected and during
   * the pause after a call.
   */
  private showCallBack(): void {
    const { conference } = this.options;
    // The panel is built anew by a new role, which reaches the roster only later.
    const mayCall = !conference.isConferenceCall() || checkStatusAdmin(conference.get('userStatus'));
    const isOffered = mayCall && !this.isOwn && !this.isConnected && !this.model.get('isCallRepeated');
    this.$('.js-call-back').prop('hidden', !isOffered);
  }
}
