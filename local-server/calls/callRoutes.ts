/*
 * Opens calls over HTTP and answers what clients ask about them: their own calls, the roster, the
 * raised hands and the tiles. Opening does not ring anybody by itself; that follows from the
 * caller's `conference_create` event. Routes with `:confId` take the call from `ownConference`
 * with the asker's id, and `describeConference` then words it for that one reader. The route by
 * media id looks up the call and the asker's place itself.
 */
import { z } from 'zod';
import { forbidden, found, IdList, ok, paging, signedIn } from '../core';
import { attendantOf } from './attendance';
import { admitToMedia, CALL_STATUS, type Conference, findPlace, ownConference, placesIn } from './Conference';
import { countHands, seesHands } from './moderation/hands';
import { describeConference } from './records';
import { infoOf, listHands, rosterOf } from './roster';
import { CallWishSchema, openConference } from './starting';

const HandQuerySchema = z.object({
  ...paging(20),
  keyword: z.string().toLowerCase().default(''),
  /** User ids. */
  ids: IdList,
});

/** What newer clients say about the roster's form. */
const GROUPED_ROSTER = 'api-v1.0.1';

export const callRoutes = [
  signedIn('POST /api/v2/conference', { body: CallWishSchema }, ({ state, me, body }) => {
    // When two call the same group, the second gets the first one's call: the same `confId`,
    // `isNew` false, and so `availableConfExist: true` and no token.
    const { conference, isNew } = openConference(state, me, body);
    const { place } = ownConference(state, conference.id, me._id);
    // The first place that is not the asker's. It is used only if the call has no room, where that
    // is the other of the two.
    const other = placesIn(state, conference.id).find(({ userId }) => userId !== me._id);
    const confInfo = describeConference(state, conference)(me._id);
    attendantOf(state).wake();
    return ok({
      ...{ confId: conference.id, confInfo, userStatus: confInfo.userStatus, availableConfExist: !isNew },
      // Whoever joins a running call gets the token with the answer to "conference_answer".
      participantToken: isNew ? admitToMedia(state, conference, place) : undefined,
      targetUser: confInfo.room ? undefined : state.users.get(other?.userId),
    });
  }),

  signedIn('GET /api/v2/conference', ({ state, me }) => {
    // The caller finds the call at once, the others once it has rung or they talk in it
    // themselves. `?1` stands twice, so two values fill three marks.
    const conferences = state.store.all<Conference>(
      `SELECT conferences.* FROM places JOIN conferences ON id = conferenceId
       WHERE userId = ?1 AND (hasRung OR userInitiate = ?1 OR status = ?2) ORDER BY created`,
      me._id,
      CALL_STATUS.talking,
    );
    return ok({ list: conferences.map((conference) => describeConference(state, conference)(me._id)) });
  }),

  signedIn('GET /api/v2/conference/:confId', ({ state, me, params }) => {
    const { conference } = ownConference(state, params.confId, me._id);
    return ok(describeConference(state, conference)(me._id));
  }),

  signedIn(
    'GET /api/v2/conference/:confId/participants',
    { query: z.object({ ids: z.string().optional() }) },
    ({ state, me, params, query, headers }) => {
      const { conference } = ownConference(state, params.confId, me._id);
      // A request without any Accept header counts as old too, since `undefined` is negated here.
      const isOldFormat = !headers.accept?.includes(GROUPED_ROSTER);
      return ok(rosterOf(state, conference, isOldFormat, query.ids));
    },
  ),

  signedIn('GET /api/v2/conference/:confId/handRaising/count', ({ state, me, params }) =>
    ok({ count: countHands(state, ownConference(state, params.confId, me._id).conference) }),
  ),

  signedIn('GET /api/v2/conference/:confId/handRaising', { query: HandQuerySchema }, ({ state, me, params, query }) => {
    const { conference } = ownConference(state, params.confId, me._id);
    if (!seesHands(state, conference, me._id)) throw forbidden('The raised hands are for those who give the floor');
    return ok(listHands(state, conference, query));
  }),

  // Tiles know the media service's ids only, that of the conference included.
  signedIn(
    'GET /api/v2/conference/:mediaId/participants/info',
    { query: z.object({ id: IdList }) },
    ({ state, me, params, query }) => {
      const conference = found(
        state.store.one<Conference>('SELECT * FROM conferences WHERE mediaId = ?', params.mediaId),
        'Conference',
      );
      // `ownConference` goes by `confId`, which this path does not hold, so membership is checked
      // here, before anything about the participants is told.
      if (!findPlace(state, conference.id, me._id)) throw forbidden('Not a member of the call');
      // Ids that match no place are dropped without an error, and the answer has the order of
      // `placesIn`, not that of the query.
      const wanted = new Set(query.id);
      const places = placesIn(state, conference.id).filter(({ mediaId }) => wanted.has(mediaId));
      return ok(places.map((place) => infoOf(state, conference, place)));
    },
  ),
];
