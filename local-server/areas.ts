import { chats } from './chats';
import { network } from './network';
import { people } from './people';
import { rooms } from './rooms';
import { system } from './system';

/** An area stands after those whose rows its samples need. */
export const areas = [
  system,
  network,
  people,
  rooms,
  chats,
  // One a line.
] as const;
