import { chats } from './chats';
import { corporate } from './corporate';
import { files } from './files';
import { largeAccount } from './large-account';
import { maps } from './maps';
import { media } from './media';
import { messages } from './messages';
import { network } from './network';
import { people } from './people';
import { reactions } from './reactions';
import { remoteControl } from './remote-control';
import { rooms } from './rooms';
import { sampleChats } from './samples';
import { sharedMedia } from './shared-media';
import { standIns } from './stand-ins';
import { stickers } from './stickers';
import { suite } from './suite';
import { system } from './system';
import { updates } from './updates';
import { uploads } from './uploads';

/** An area stands after those whose rows its samples need. */
export const areas = [
  system,
  network,
  files,
  uploads,
  people,
  corporate,
  rooms,
  messages,
  chats,
  sharedMedia,
  reactions,
  stickers,
  suite,
  maps,
  sampleChats,
  largeAccount,
  standIns,
  remoteControl,
  updates,
  media,
  // One a line.
] as const;
