/*
 * Shows room participants and call buttons as states, and the details of a contact as a scene. The
 * scene sets the user and the telephony before it opens the card.
 */
import type { GalleryPage } from '../../ui/GalleryPage';
import { CallButton } from '../components/kit/basics';
import { loginUserManager } from '../connection/session';
import { appStateManager } from '../core/app-state';
import { parseVcard } from '../core/helpers';
import type { RoomUser } from '../records/rooms';
import { recordCalls } from '../testing/recordCalls';
import { openContactDetails, RoomParticipant } from '.';

/**
 * One is online, one with a long name was last seen 86,400,000 ms, or a day, before loading, and
 * one has a short phone. The cast lets them go without the other fields.
 */
const members = [
  { name: 'Ben Okafor', onlineStatus: 1, status: 2 },
  { name: 'Константин Константинопольский-Задунайский', lastSeen: Date.now() - 86_400_000, status: 4 },
  { name: 'Reception', type: 3, sip: [{ shortPhone: '74951234567' }] },
] as unknown as RoomUser[];

/**
 * These lines can't be indented: in a vCard, a leading space continues the line before.
 */
const CARD = `VERSION:3.0
FN:Jonas Lindqvist
TEL;TYPE=CELL:+79123456789
TEL;TYPE=WORK:2345678
EMAIL;TYPE=WORK:jonas@example.org`;

export default {
  states: {
    members: () => (
      <div style={{ width: 320 }}>
        {members.map((member) => (
          <RoomParticipant key={member.name} attributes={member} />
        ))}
        <RoomParticipant.Placeholder />
      </div>
    ),
    'call button': () => (
      <>
        <CallButton aria-label="Call" />
        <CallButton aria-label="Call" disabled />
      </>
    ),
  },
  scenes: {
    card() {
      recordCalls({ onClose() {} });
      loginUserManager.setUser({ _id: 'anna', type: 1 });
      appStateManager.setTelephony({ name: 'telephony', enabled: 1 });
      return openContactDetails({ vcard: parseVcard(CARD) });
    },
  },
} satisfies GalleryPage;
