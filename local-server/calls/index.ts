import type { Area } from '../core';
import { conferenceTables, mediaOf, runningConferences } from './Conference';
import { callEvents } from './callEvents';
import { callRoutes } from './callRoutes';
import { endConference } from './ending';
import { showRunning } from './moderation/documents';
import { tellUnheard } from './moderation/moderation';
import { moderationEvents } from './moderation/moderationEvents';
import { callKnobs } from './people/callKnobs';
import { mindManners } from './people/manners';
import { openTownHall } from './people/townHall';
import { ringLatecomer } from './starting';

/** Calls between users: who is rung, who takes part, and what all others hear of it. The sound is the media service's. */
export const calls = {
  tables: conferenceTables,
  routes: callRoutes,
  events: [...callEvents, ...moderationEvents],
  knobs: callKnobs,
  onCallChange: mindManners,
  onArrival(state, line) {
    ringLatecomer(state, line);
    showRunning(state, line.userId);
    tellUnheard(state, line);
  },
  listen({ state }) {
    // The media do not outlive the process, so neither does a call of an earlier one.
    state.store.change(() => {
      for (const conference of runningConferences(state)) {
        if (!mediaOf(state, conference)) endConference(state, conference, { at: conference.seenAt });
      }
      if (state.options.isDemo) openTownHall(state);
    });
    return undefined;
  },
} satisfies Area;
