import type { Area } from '../core';
import { linkRoutes } from './linkRoutes';
import { roomTables } from './Room';
import { roomRoutes } from './roomRoutes';
import { seedRooms } from './seedRooms';

export const rooms = { tables: roomTables, seed: seedRooms, routes: [...linkRoutes, ...roomRoutes] } satisfies Area;
