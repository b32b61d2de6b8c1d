/*
 * Serves the creation, reading, changing and deletion of rooms. The handlers settle who may act,
 * leave the work to roomChanges and answer with the record as the caller sees it. Where a picture
 * is involved, it is read first and the rest runs in one store change.
 */
import { z } from 'zod';
import { ok, signedIn } from '../core';
import { readPicture, storeAvatar } from '../people/avatars';
import { administeredRoom, ownRoom, roomRecord } from './Room';
import { createRoom, deleteRoom, updateRoom } from './roomChanges';
import { NewRoomSchema, RoomUpdateSchema } from './roomSchemas';

export const roomRoutes = [
  signedIn('POST /api/v2/room', { body: NewRoomSchema }, async ({ state, body: { file, ...form }, me }) => {
    // Reading the picture is asynchronous and the change is not, so the reading has to be over
    // before the change starts.
    const picture = await readPicture(file);
    const room = state.store.change(() => createRoom(state, me, form, storeAvatar(state, picture)));
    return ok({ room: roomRecord(state, room, me._id) });
  }),

  signedIn('GET /api/v2/room/:roomId', ({ state, params, me }) => {
    const record = roomRecord(state, ownRoom(state, params.roomId, me._id), me._id);
    // Two kinds of readers: one looks at the top level, the other under "room".
    return ok({ ...record, room: record });
  }),

  signedIn('PUT /api/v2/room/:roomId', { body: RoomUpdateSchema }, ({ state, params, body, me }) => {
    const room = updateRoom(state, me, administeredRoom(state, params.roomId, me._id), body);
    return ok({ room: roomRecord(state, room, me._id) });
  }),

  signedIn(
    'PUT /api/v2/room/:roomId/avatar',
    { body: z.object({ file: z.union([z.file(), z.string()]) }) },
    async ({ state, params, body, me }) => {
      // The right is checked after the wait, inside the change, so an administrator who loses the
      // role meanwhile is refused.
      const picture = await readPicture(body.file);
      const room = state.store.change(() =>
        updateRoom(state, me, administeredRoom(state, params.roomId, me._id), { avatar: storeAvatar(state, picture) }),
      );
      return ok({ room: roomRecord(state, room, me._id) });
    },
  ),

  signedIn('DELETE /api/v2/room/:roomId', ({ state, params, me }) => {
    deleteRoom(state, administeredRoom(state, params.roomId, me._id));
    return ok();
  }),
];
