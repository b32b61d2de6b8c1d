/*
 * Hands out writers for private chats, rooms and notifications. They share one state and one
 * clock, so moving the time through one moves it for the others too.
 */
import { type Chat, ownChat, privateChat } from '../chats/Chat';
import { CHAT_TYPE } from '../chats/entries';
import { found, idOf, type ServerState } from '../core';
import type { PastClock } from './PastClock';
import { RoomTalk } from './RoomTalk';
import { Talk } from './Talk';

/** Opens Anna's chats for writing. */
export class Scenes {
  constructor(
    readonly state: ServerState,
    private readonly clock: PastClock,
  ) {}

  in(chat: Chat): Talk {
    return new Talk(this.state, this.clock, chat);
  }

  with(login: string): Talk {
    // Both people must already be among the users, so seeding them comes first.
    const user = (name: string) => found(this.state.users.get(idOf(name)), 'User');
    return this.in(privateChat(user('anna'), user(login)));
  }

  room(name: string, founder: string): RoomTalk {
    return new RoomTalk(this.state, this.clock, name, founder);
  }

  notifications(): Talk {
    return this.in(ownChat(CHAT_TYPE.system, idOf('anna')));
  }
}
