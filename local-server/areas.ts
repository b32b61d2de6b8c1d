import { callHistory } from './call-history';
import { calls } from './calls';
import { chats } from './chats';
import { corporate } from './corporate';
import { files } from './files';
import { largeAccount } from './large-account';
import { linkPreviews } from './link-previews';
import { maps } from './maps';
import { media } from './media';
import { messageSearch } from './message-search';
import { messages } from './messages';
import { network } from './network';
import { people } from './people';
import { pins } from './pins';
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
  // These two have addresses that a route of the messages would take for its own.
  pins,
  messageSearch,
  messages,
  chats,
  callHistory,
  sharedMedia,
  reactions,
  linkPreviews,
  stickers,
  suite,
  maps,
  sampleChats,
  largeAccount,
  standIns,
  remoteControl,
  updates,
  media,
  calls,
  // One a line.
] as const;
