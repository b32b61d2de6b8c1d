import type Backbone from 'backbone';
import { CALL_DIRECTIONS } from '../../../core/consts';
import { route } from '../../living';
import { tellLists } from '../list/ChatsCollection';
import { livingChats } from '../record/BaseChatModel';
import { refreshChat } from './refreshChat';

const conferences = new Map<string, Backbone.Model>();

/** The conference that runs in a room. The room's records raise "change:conference" when it comes, changes or goes. */
export function conferenceOf(roomID: string | null | undefined): Backbone.Model | undefined {
  return conferences.get(roomID ?? '');
}

function announce(roomID: string): void {
  livingChats.byRoom.tell(roomID, (chat) => chat.trigger('change:conference', chat, conferenceOf(roomID)));
}

function attach(conference: Backbone.Model): void {
  const roomID = conference.get('roomID');
  if (!roomID) return;
  conferences.set(roomID, conference);
  announce(roomID);
}

/** A call leaves a service message behind, and may leave unread ones. */
function detach(conference: Backbone.Model, roomID: string): void {
  if (conferences.get(roomID) !== conference) return;
  conferences.delete(roomID);
  announce(roomID);
  refreshChat(roomID);
}

function listChatOf(conference: Backbone.Model): void {
  const { active, isExternal, isExternalTelephony, roomID, direction, targetID, userInitiate } = conference.attributes;
  if (!active || isExternal || isExternalTelephony || !roomID) return;
  tellLists((list) => list.addNewChat(roomID, direction === CALL_DIRECTIONS.OUTGOING ? targetID : userInitiate));
}

/** Takes the call manager's conferences, which lie on a higher floor. Answers the way to stop. */
export function followConferences(collection: Backbone.Collection): () => void {
  for (const conference of collection.models) attach(conference);
  const stop = route(collection, {
    'add change:status answered': attach,
    'change:active'(conference: Backbone.Model) {
      attach(conference);
      listChatOf(conference);
    },
    'change:roomID'(conference: Backbone.Model) {
      detach(conference, conference.previous('roomID'));
      attach(conference);
    },
    remove: (conference: Backbone.Model) => detach(conference, conference.get('roomID')),
    reset() {
      for (const [roomID, conference] of [...conferences]) if (!collection.has(conference)) detach(conference, roomID);
      for (const conference of collection.models) attach(conference);
    },
  });
  return () => {
    stop();
    conferences.clear();
  };
}
