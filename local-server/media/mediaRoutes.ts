import { z } from 'zod';
import { bare, CODE, forbidden, found, open, PlainName, Refusal, type Route, type ServerState } from '../core';
import { CONFERENCE_APPLICATION_ID } from './applicationId';
import { answerOffer } from './link/answerOffer';
import { type MediaParticipant, ROLES } from './MediaParticipant';
import { mediaServiceOf } from './MediaService';

const CONFERENCE = `/${CONFERENCE_APPLICATION_ID}/:mediaId` as const;

const participantChange = z.union([
  z.object({ name: PlainName }),
  z.object({ priority: z.number() }),
  z.object({ role: z.enum(ROLES) }),
]);
/** A notification must fit into one message of the data channel. */
const message = z.object({ sendTo: z.string(), text: z.string().max(8000) });

export const mediaRoutes: Route[] = [
  open(`GET ${CONFERENCE}`, (call) => {
    const { conference, me } = membershipOf(call);
    const participants = [me, ...conference.everybody().filter((other) => other !== me)];
    return bare({ ...conference.toResource(), participants: participants.map((one) => one.toResource()) });
  }),

  open(`POST ${CONFERENCE}`, { body: z.object({ sdp: z.string().max(4_000_000) }) }, async (call) => {
    const { conference, me } = membershipOf(call);
    return bare({ sdp: await answerOffer(conference, me, call.body.sdp) });
  }),

  open(`PATCH ${CONFERENCE}`, { body: z.object({ name: PlainName }) }, (call) => {
    const { conference, me } = membershipOf(call);
    requireModerator(me);
    conference.rename(call.body.name);
    return bare(conference.toResource());
  }),

  ...(['start', 'stop'] as const).map((action) =>
    open(`POST ${CONFERENCE}/recording/${action}`, (call) => {
      const { conference, me } = membershipOf(call);
      requireModerator(me);
      conference.setRecording(action === 'start');
      return { status: 204 };
    }),
  ),

  open(`PATCH ${CONFERENCE}/participants/:participantId`, { body: participantChange }, (call) => {
    const { conference, me } = membershipOf(call);
    const participant = conference.find(call.params.participantId);
    // Not 404, which would tell the asker that he himself is gone.
    if (!participant) throw new Refusal(410, CODE.notFound, 'The participant has left');
    if (participant !== me || !('name' in call.body)) requireModerator(me);
    participant.change(call.body);
    return bare(participant.toResource());
  }),

  open(`POST ${CONFERENCE}/messages`, { body: message }, (call) => {
    const { conference, me } = membershipOf(call);
    conference.sendMessage(me.id, call.body.sendTo, call.body.text);
    return { status: 204 };
  }),
];

/** A client takes 404 as its expulsion, so a token that is merely wrong gets 401. */
function membershipOf({ state, params, token }: { state: ServerState; params: { mediaId?: string }; token?: string }) {
  const conference = found(mediaServiceOf(state).find(params.mediaId ?? ''), 'Conference');
  if (conference.hasExpelled(token ?? '')) throw new Refusal(404, CODE.notFound, 'Participant not found');
  const me = conference.everybody().find((participant) => participant.token === token);
  if (!me) throw new Refusal(401, CODE.unauthorized, 'Invalid token');
  state.noteSecret(me.token);
  return { conference, me };
}

function requireModerator({ role }: MediaParticipant): void {
  if (role !== 'moderator') throw forbidden('Only a moderator may do this');
}
