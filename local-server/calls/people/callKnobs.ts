import { found, type ServerState } from '../../core';
import { Crowd } from '../../large-account/Crowd';
import { changeMembers } from '../../rooms/membership';
import { findRoom } from '../../rooms/Room';
import { findConference, findPlace, isInCall, placesIn, TARGET } from '../Conference';
import { endConference } from '../ending';
import { lowerHand, raiseHand } from '../moderation/hands';
import { record } from '../moderation/moderation';
import type { CallWish } from '../starting';
import { leave, REJECT_TYPE, refuse } from '../takingPart';
import { callAsActor, joinAsActor } from './acting';
import { type Appearance, changeAppearance } from './appearance';
import { habitsOf } from './habits';
import { openTownHall } from './townHall';

/** People without a client take part in calls. The media service's own knobs take a call's `mediaId`. */
export function callKnobs(state: ServerState) {
  const user = (userId: string) => found(state.users.get(userId), 'User');
  const conferenceOf = (confId: string) => found(findConference(state, confId), 'Conference');
  const placeOf = (confId: string, userId: string) => found(findPlace(state, confId, userId), 'Member');
  /** Whoever has signed in acts by a client. */
  const hasClient = (userId: string) => state.store.value('SELECT 1 FROM grants WHERE userId = ?', userId) === 1;

  return {
    /** Somebody calls a user or a room, and is in the call from then on. */
    ringAs(userId: string, to: string, wish: Partial<CallWish> = {}, appearance?: Appearance) {
      const type = findRoom(state, to) ? TARGET.room : TARGET.person;
      const { id, mediaId, roomID } = callAsActor(state, userId, { type, target: to, ...wish }, appearance);
      return { confId: id, mediaId, roomID };
    },
    /** Somebody answers or joins, and is seen and heard. */
    joinCall: (confId: string, userId: string, appearance?: Appearance): void =>
      joinAsActor(state, confId, userId, appearance),
    leaveCall: (confId: string, userId: string): void => leave(state, conferenceOf(confId), userId),
    refuseCall(confId: string, userId: string, rejectType: number = REJECT_TYPE.refused): void {
      refuse(state, user(userId), { conference: conferenceOf(confId), place: placeOf(confId, userId) }, rejectType);
    },
    endCall: (confId: string): void => endConference(state, conferenceOf(confId)),
    /**
     * So many more people join a group call: first its members who have not signed in, then colleagues who become
     * members for it. Gives their ids.
     */
    addCallParticipants(confId: string, count: number, appearance?: Appearance): string[] {
      const conference = conferenceOf(confId);
      const members = placesIn(state, confId).filter((place) => !isInCall(place) && !hasClient(place.userId));
      const ids = members.slice(0, count).map(({ userId }) => userId);
      const crowd = new Crowd(state);
      for (let number = 1; ids.length < count; number++) {
        const { _id } = crowd.personNumbered(number);
        if (!findPlace(state, confId, _id)) ids.push(_id);
      }
      const added = ids.filter((id) => !findPlace(state, confId, id)).map((id) => ({ id, status: 0 }));
      const room = found(findRoom(state, conference.targetId), 'Room');
      changeMembers(state, room, { added, byId: conference.userInitiate });
      for (const id of ids) joinAsActor(state, confId, id, appearance);
      return ids;
    },
    /** Mutes, shows or shares: what is not named is as at the start, with microphone and camera and no screen. */
    showInCall: (confId: string, userId: string, appearance: Appearance): void =>
      changeAppearance(state, conferenceOf(confId), userId, appearance),
    setHand(confId: string, userId: string, isRaised: boolean): void {
      const [conference, place] = [conferenceOf(confId), placeOf(confId, userId)];
      if (isRaised) raiseHand(state, user(userId), conference, place);
      else lowerHand(state, conference, place);
    },
    setRecording: (confId: string, userId: string, isRecording: boolean): void =>
      record(state, user(userId), conferenceOf(confId), isRecording ? 1 : 0),
    /** As under `npm start`: people without a client answer when they are called, and leave with the last one who has one. */
    letPeoplePickUp(pauseMs = 0): void {
      habitsOf(state).pauseMs = pauseMs;
    },
    /** The running conference of `npm start`. Turn `addSamples` before. */
    openTownHall: (): void => openTownHall(state),
  };
}
