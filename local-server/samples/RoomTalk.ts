/*
 * Writes the life of a sample room: founding, changes of members and roles, join requests and
 * meetings. Steps run through the server's own room functions and return the object, so they can
 * be chained in the order they happened. Apart from create, they look the room up by the chat's
 * id, so it must be saved first. The shared clock is moved on before changes, which gives them
 * rising times.
 */
import { CALL_STATUS } from '../calls/Conference';
import { roomChat } from '../chats/Chat';
import { found, idOf, type ServerState, USER_TYPE } from '../core';
import { SERVICE_ACTION } from '../messages/content';
import { admit, cancelRequest, rejectRequests, requestOf, submitRequest } from '../rooms/joinRequests';
import { changeMembers, type MemberChange, seatMember } from '../rooms/membership';
import { phoneUser } from '../rooms/phones';
import { findRoom, makeRoom, membersOf, ROLE, type Room, saveRoom } from '../rooms/Room';
import { updateRoom } from '../rooms/roomChanges';
import type { PastClock } from './PastClock';
import { keepPastCall } from './pastCall';
import { Talk } from './Talk';

const asMembers = (logins: string[], status = 0) => logins.map((login) => ({ id: idOf(login), status }));

/** A sample group or channel. What takes an administrator is done by its founder. */
export class RoomTalk extends Talk {
  constructor(
    state: ServerState,
    clock: PastClock,
    private readonly firstName: string,
    private readonly founder: string,
  ) {
    // The first name fixes the id, and create saves the room under the same one. Settings given to
    // create must therefore not replace _id.
    super(state, clock, roomChat(idOf(firstName)));
  }

  create(others: string[], settings: Partial<Room>): this {
    const { state, firstName: name, founder } = this;
    const room = saveRoom(state, makeRoom({ _id: idOf(name), name, created: state.now(), ...settings }));
    // The founder is seated first, with both role bits; the others start at 0. Only after the
    // seating is the creation line posted and read by the others.
    const members = [...asMembers([founder], ROLE.creator | ROLE.admin), ...asMembers(others)];
    for (const member of members) seatMember(state, room, member);
    return this.announce(founder, { actionType: SERVICE_ACTION.created, text: name }).readBy(...others);
  }

  /**
   * The type is taken from updateRoom's fourth parameter, so it follows that function's signature.
   */
  update(change: Parameters<typeof updateRoom>[3]): this {
    this.clock.tick();
    updateRoom(this.state, this.user(this.founder), this.room, change);
    return this;
  }

  add(...logins: string[]): this {
    return this.change({ added: asMembers(logins), byId: idOf(this.founder) });
  }

  addPhone(name: string, phone: string): this {
    const { _id } = phoneUser(this.state, { name, phone });
    return this.change({ added: [{ id: _id, status: 0 }], byId: idOf(this.founder) });
  }

  /** `login` names the guest in later lines. */
  welcomeGuest(login: string, name: string): this {
    // The guest must be among the users before being seated. No byId is given here, as in leave,
    // because nobody else acts.
    const fields = { _id: idOf(login), name, userid: `${login}@guest.example`, created: this.state.now() };
    this.state.users.add({ ...fields, type: USER_TYPE.guest });
    return this.change({ added: asMembers([login]) });
  }

  giveRole(login: string, status: number): this {
    return this.change({ changed: asMembers([login], status), byId: idOf(this.founder) });
  }

  remove(login: string): this {
    // Differs from leave only in byId, which names the founder as the one who removes.
    return this.change({ removedIds: [idOf(login)], byId: idOf(this.founder) });
  }

  leave(login: string): this {
    return this.change({ removedIds: [idOf(login)] });
  }

  ask(...logins: string[]): this {
    for (const login of logins) {
      // Each asker gets a later time: with the default step three requests fall 50, 100 and 150
      // seconds after the start.
      this.clock.tick();
      submitRequest(this.state, this.room, this.user(login));
    }
    return this;
  }

  settle(login: string, outcome: 'accepted' | 'rejected' | 'cancelled'): this {
    const { state, room } = this;
    // Looked up for every outcome, so settling needs a request made earlier with ask.
    const request = found(requestOf(state, room._id, idOf(login)), 'Request');
    this.clock.tick();
    if (outcome === 'accepted') admit(state, room, { added: asMembers([login]) });
    else if (outcome === 'rejected') rejectRequests(state, room, [request]);
    else cancelRequest(state, room, request);
    return this;
  }

  /** Begins now; its line is written at its end. */
  meeting(login: string, userCount: number, minutes: number, outcome: 'missed' | 'finished'): this {
    // Read before keepMeeting, which moves the clock to the end. A meeting of 30 minutes begun at
    // 10:00 ends at 10:30, and announce adds its own step, so the line is dated 10:30:50.
    const beginTime = this.state.now();
    this.keepMeeting(login, userCount, minutes, outcome === 'missed' ? ['anna'] : []);
    const userFrom = { _id: idOf(login), status: CALL_STATUS[outcome] };
    const call = { userFrom, userCount, beginTime, endTime: beginTime + minutes * 60_000 };
    return this.announce(login, { actionType: SERVICE_ACTION.groupCall, ...call });
  }

  /** Only in the call history, and not in the chat. Guests and telephones are the first to come. */
  keepMeeting(login: string, userCount: number, minutes: number, absent: string[] = []): this {
    const { state, chat } = this;
    const beginTime = state.now();
    this.clock.tick(minutes * 60_000);
    // False sorts before true, so everyone who is not an inner user comes ahead of the inner ones.
    const isInner = (id: string) => state.users.get(id)?.type === USER_TYPE.inner;
    const rungIds = membersOf(state, chat.chatId)
      .map(({ id }) => id)
      .filter((id) => id !== idOf(login))
      .sort((one, other) => Number(isInner(one)) - Number(isInner(other)));
    // The caller counts towards userCount, hence one less: with a count of 4 the first three of
    // those rung came. The absent are taken out before the cut, so others fill their places. If
    // too few remain, all of them came.
    const cameIds = rungIds.filter((id) => !absent.map(idOf).includes(id)).slice(0, userCount - 1);
    const [callType] = this.room.supportedCallTypes;
    const endTime = beginTime + minutes * 60_000;
    keepPastCall(state, chat, { byId: idOf(login), rungIds, cameIds, callType, beginTime, endTime });
    return this;
  }

  /**
   * Found anew at each use and not kept, so a step works on the room as it is then saved.
   */
  private get room(): Room {
    return found(findRoom(this.state, this.chat.chatId), 'Room');
  }

  private change(change: MemberChange): this {
    this.clock.tick();
    changeMembers(this.state, this.room, change);
    return this;
  }
}
