import { followChats } from './chats';
import { followMessages } from './messages';
import { followRooms } from './rooms';
import { followUsers } from './users';

/** Lowest first: an event reaches users before rooms, and every record before any screen. */
const followers: (() => () => void)[] = [followUsers, followRooms, followMessages, followChats];

/** From now on the living records follow the server. Answers the way to stop, which also forgets them all. */
export function followServer(): () => void {
  const stops = followers.map((follow) => follow());
  return () => {
    for (const stop of stops) stop();
  };
}
