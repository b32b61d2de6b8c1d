import type { Area } from '../core';
import { mediaKnobs } from './mediaKnobs';
import { mediaRoutes } from './mediaRoutes';

export { CONFERENCE_APPLICATION_ID } from './applicationId';
export type { MediaParticipant } from './MediaParticipant';
export { mediaServiceOf } from './MediaService';
export { mirror, perform } from './samples/acts';

/** The conference media service. It knows nothing of users, rooms or ringing: whoever makes calls tells it. */
export const media = { routes: mediaRoutes, knobs: mediaKnobs } satisfies Area;
