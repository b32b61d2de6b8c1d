/*
 * Gathers the tables, routes and events of the chats into one area, and seeds a listed favourites
 * chat for each account holder.
 */
import type { Area } from '../core';
import { accountHolders } from '../people/sessions';
import { ownChat } from './Chat';
import { chatRoutes } from './chatRoutes';
import { CHAT_TYPE, entryTables, saveEntry } from './entries';
import { pinEvents } from './pinEvents';
import { searchRoutes } from './searchRoutes';

export const chats = {
  tables: entryTables,
  seed(state) {
    for (const { _id, created } of accountHolders(state)) {
      // Dating the chat by the account's creation, not by the start of the server, keeps it from
      // rising above newer chats.
      saveEntry(state, _id, ownChat(CHAT_TYPE.favorites, _id), { isListed: 1, lastUpdate: created });
    }
  },
  routes: [...chatRoutes, ...searchRoutes],
  events: pinEvents,
} satisfies Area;
