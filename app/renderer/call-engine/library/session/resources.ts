import * as z from 'zod/mini';
import { plainName } from '../../../../shared/plainName';
import { ConferenceLayout } from '../constants';

// Only ids are demanded: a call is worth having also with a service that leaves a field out.
const name = z.catch(z.pipe(z.string(), z.transform(plainName)), '');
const flag = z.catch(z.boolean(), false);
const mediaFlags = z.catch(z.object({ audio: flag, video: flag }), { audio: false, video: false });

export const participantResource = z.object({
  id: z.string(),
  name,
  priority: z.catch(z.number(), 0),
  role: z.catch(z.string(), ''),
  online: flag,
  media: mediaFlags,
  secondaryMedia: mediaFlags,
});

export const conferenceResource = z.object({
  id: z.string(),
  name,
  layout: z.catch(z.enum(ConferenceLayout), ConferenceLayout.MOSAIC),
  recording: z.catch(z.object({ started: flag }), { started: false }),
});

/** The first participant is the one who asked. */
export const detailedConferenceResource = z.extend(conferenceResource, {
  participants: z.tuple([participantResource], participantResource),
});

export const messageResource = z.object({ sentBy: z.string(), text: z.string() });

export type MediaFlags = z.infer<typeof mediaFlags>;
export type ParticipantResource = z.infer<typeof participantResource>;
export type ConferenceResource = z.infer<typeof conferenceResource>;
export type DetailedConferenceResource = z.infer<typeof detailedConferenceResource>;
