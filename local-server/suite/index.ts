import { type Area, found, randomId, type ServerState, type User } from '../core';
import { sendMessage } from '../messages/posting';
import { accountHolders } from '../people/sessions';
import { settingsOf } from '../system/settings';
import { documentRoutes } from './documentRoutes';
import { documentTables } from './documents';
import { type SampleContent, sampleDocument } from './sampleDocument';
import { sites } from './sites';

function giveSuiteAccount(state: ServerState, user: User): void {
  state.users.save({ ...user, provider: { providerType: 'NERLO_OMBRA' } });
}

/** The document service, and a few pages that stand in for an office suite. */
export const suite = {
  tables: documentTables,
  routes: documentRoutes,
  sites,
  samples(state) {
    for (const [index, user] of accountHolders(state).entries()) if (index % 2 === 0) giveSuiteAccount(state, user);
  },
  knobs: (state) => ({
    /** Switches documents on, and gives these people an account of the suite. Turn it before they sign in. */
    openSuiteTo(...userIds: string[]): void {
      settingsOf(state).features['nerlo-documents'] = true;
      for (const id of userIds) giveSuiteAccount(state, found(state.users.get(id), 'User'));
    },
    /** Somebody sends a new document, of the kind that its extension names. Gives the document's record. */
    shareDocument(userId: string, roomID: string, name: string, content?: SampleContent) {
      const written = sampleDocument(state, userId, roomID, name, content);
      sendMessage(state, found(state.users.get(userId), 'User'), roomID, randomId(), written);
      return found(written.nerloDocument, 'Document');
    },
  }),
} satisfies Area;
