import { CODE, Refusal } from '../../core';
import type { MediaConference } from '../MediaConference';
import type { MediaParticipant } from '../MediaParticipant';
import { readOffer } from './readOffer';

/** The same connection renegotiates; another one replaces the participant's link. */
export async function answerOffer(conference: MediaConference, me: MediaParticipant, sdp: string): Promise<string> {
  const offer = readOffer(sdp);
  // The transport takes a quarter of a second to load, and most runs of the server see no call.
  const { Link } = await import('./Link');
  if (conference.find(me.id) !== me) throw new Refusal(404, CODE.notFound, 'Participant not found');

  const known = me.line instanceof Link && me.line.usernameFragment === offer.usernameFragment ? me.line : undefined;
  // A first offer has no media. This one is of a link that has ended; the client starts anew at once.
  if (!known && offer.sections.length > 0) throw new Refusal(409, CODE.invalidInput, 'The link has ended');
  return (known ?? new Link(conference, me, offer)).answer(offer);
}
