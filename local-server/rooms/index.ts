/*
 * Gathers the tables, the seed and the routes of rooms into one area; the requests to join have a
 * table that refers to the rooms.
 */
import type { Area } from '../core';
import { joinRequestTables } from './joinRequests';
import { linkRoutes } from './linkRoutes';
import { memberRoutes } from './memberRoutes';
import { roomTables } from './Room';
import { requestRoutes } from './requestRoutes';
import { roomRoutes } from './roomRoutes';
import { seedRooms } from './seedRooms';

export const rooms = {
  tables: roomTables + joinRequestTables,
  seed: seedRooms,
  routes: [...linkRoutes, ...roomRoutes, ...memberRoutes, ...requestRoutes],
} satisfies Area;
