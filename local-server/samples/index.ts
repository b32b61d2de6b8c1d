import type { Area } from '../core';
import { PastClock } from './PastClock';
import { Scenes } from './Scenes';
import { writeGroups } from './talk/groups';
import { writeJoinRequests } from './talk/joinRequests';
import { writePhotoClub } from './talk/photoClub';
import { writePrivateChats } from './talk/privateChats';
import { writeSpecialRooms } from './talk/specialRooms';

/** Anna's chats, with some weeks of talk that ends just now. */
export const sampleChats = {
  samples(state) {
    const clock = new PastClock(state);
    const scenes = new Scenes(state, clock);
    try {
      for (const write of [writeGroups, writeSpecialRooms, writePhotoClub, writeJoinRequests, writePrivateChats])
        write(scenes);
    } finally {
      clock.returnToPresent();
    }
  },
} satisfies Area;
