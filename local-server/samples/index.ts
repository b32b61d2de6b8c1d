import { type Area, found, randomId, type ServerState } from '../core';
import { files } from '../files';
import { type MessageRecord, messageRecord } from '../messages/messageRecord';
import { sendMessage } from '../messages/posting';
import {
  albumPicture,
  clip,
  contact,
  melody,
  movingPicture,
  officeFile,
  picture,
  screenshot,
  sticker,
} from './attachments';
import { PastClock } from './PastClock';
import { Scenes } from './Scenes';
import type { Attachment } from './Talk';
import { writeBookFair } from './talk/bookFair';
import { writeCalls } from './talk/calls';
import { writeGroups } from './talk/groups';
import { writeJoinRequests } from './talk/joinRequests';
import { writePhotoClub } from './talk/photoClub';
import { writePrivateChats } from './talk/privateChats';
import { writeSpecialRooms } from './talk/specialRooms';

const SAMPLES = {
  photo: (state) => picture(state, 'lake'),
  tinyPhoto: (state) => albumPicture(state, 9),
  screenshot,
  gif: movingPicture,
  video: clip,
  audio: melody,
  sticker: (state) => sticker(state, 'sun'),
  contact: () => contact('Ines', 'Carver', '+1 202 555 0112', 'ines@fair.example'),
  file(state, name) {
    files.samples(state);
    return officeFile(state, 'report', name);
  },
} satisfies Record<string, (state: ServerState, name: string) => Attachment>;

/** Anna's chats, with some weeks of talk that ends just now. */
export const sampleChats = {
  samples(state) {
    const clock = new PastClock(state);
    const scenes = new Scenes(state, clock);
    try {
      for (const write of [
        writeGroups,
        writeSpecialRooms,
        writePhotoClub,
        writeBookFair,
        writeJoinRequests,
        writePrivateChats,
        writeCalls,
      ])
        write(scenes);
    } finally {
      clock.returnToPresent();
    }
  },
  knobs: (state) => ({
    /** Somebody sends a real picture, clip or file into a chat. Gives the message as its author sees it. */
    sendSample(userId: string, roomID: string, kind: keyof typeof SAMPLES, name = kind as string): MessageRecord {
      const author = found(state.users.get(userId), 'User');
      const message = sendMessage(state, author, roomID, randomId(), SAMPLES[kind](state, name));
      return messageRecord(state, found(message, 'Message'), userId);
    },
  }),
} satisfies Area;
