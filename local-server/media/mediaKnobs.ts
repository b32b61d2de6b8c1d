import { found, type Listener, type ServerState } from '../core';
import { samplePeople } from '../people/samplePeople';
import { CONFERENCE_APPLICATION_ID } from './applicationId';
import type { Admission } from './MediaParticipant';
import { mediaServiceOf } from './MediaService';
import { mirror, type Performance, perform } from './samples/acts';

export function mediaKnobs(state: ServerState, listener: Listener) {
  const conferenceOf = (id: string) => found(mediaServiceOf(state).find(id), 'Conference');
  return {
    /** A conference without a call around it. `uri` and a token are all that a client needs to join. */
    openConference(name = 'Conference') {
      const { id } = mediaServiceOf(state).create(name);
      return { id, uri: `${listener.address}/${CONFERENCE_APPLICATION_ID}/${id}` };
    },
    admitToConference(conferenceId: string, admission: Admission) {
      const { id, token } = conferenceOf(conferenceId).admit(admission);
      return { id, token };
    },
    /** Returns their ids. They are in the media conference only, not in any call's roster. */
    addSampleParticipants(conferenceId: string, count: number, performance: Omit<Performance, 'login'> = {}): string[] {
      const conference = conferenceOf(conferenceId);
      return Array.from({ length: count }, () => {
        const [login, name] = found(
          samplePeople.at(-1 - (conference.everybody().length % samplePeople.length)),
          'Person',
        );
        const participant = conference.admit({ name });
        perform(participant, { login, ...performance });
        return participant.id;
      });
    },
    /** Adds somebody who sends back what that participant sends. Returns his id. */
    addEcho(conferenceId: string, participantId: string): string {
      const conference = conferenceOf(conferenceId);
      const echo = conference.admit({ name: 'Echo' });
      mirror(conference, echo, found(conference.find(participantId), 'Participant'));
      return echo.id;
    },
    /** Offers, and whatever else goes to the conference's own address, wait for `release`. */
    holdOffers: (conferenceId: string): void => state.mishaps.hold(`/${conferenceId}/`),
    /** Every client's link ends without a code, after which the clients come back by themselves. */
    endLinks(): void {
      const everybody = mediaServiceOf(state)
        .all()
        .flatMap((conference) => conference.everybody());
      for (const participant of everybody) {
        if (participant.line?.isLink) void participant.hangUp();
      }
    },
    /** The media of whoever is named so are lost on their way, and come through again. Requests and events are not concerned. */
    cutMedia(name: string, isCut: boolean): void {
      for (const conference of mediaServiceOf(state).all()) {
        for (const participant of conference.everybody()) if (participant.name === name) participant.isCutOff = isCut;
      }
    },
    expelFromConference: (conferenceId: string, participantId: string): void =>
      conferenceOf(conferenceId).expel(participantId),
    endConference: (conferenceId: string): void => void conferenceOf(conferenceId).end(),
    sendApplicationMessage: (conferenceId: string, text: string): void =>
      conferenceOf(conferenceId).sendMessage(CONFERENCE_APPLICATION_ID, conferenceId, text),
    /** Everybody who is admitted, as clients see them. */
    listConferenceParticipants: (conferenceId: string) =>
      conferenceOf(conferenceId)
        .everybody()
        .map((participant) => participant.toResource()),
  };
}
