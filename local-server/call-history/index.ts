import type { Area } from '../core';
import { historyRoutes } from './historyRoutes';
import { searchRoutes } from './searching';
import { statisticsRoutes } from './statistics';
import { callTables } from './storedCalls';
import { takeCall } from './takeCall';

/** Everybody's own history of calls. The calls that run belong to their own area. */
export const callHistory = {
  tables: callTables,
  routes: [...historyRoutes, ...searchRoutes, ...statisticsRoutes],
  onCallChange: takeCall,
  knobs: (state) => ({
    /** A call that nobody has made comes into everybody's history. */
    noteCall: (call: Parameters<typeof takeCall>[1]): void => takeCall(state, call),
  }),
} satisfies Area;
