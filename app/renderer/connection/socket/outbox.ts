import { config } from '../../core/config';
import { LocalStorageSocketOutbox, SUBSCRIBE_USER_UPDATES_STATE, USER_TYPES } from '../../core/consts';
import { log } from '../../core/logging';
import { OwnedRecord } from '../../core/storage';
import { loggable } from '../logging';
import { loginUserManager } from '../session';

/** Messages of the user's. */
export const SEND_EVENT = 'sendMessage';
export const FORWARD_EVENT = 'forwardMessage';

export interface ClientEvent {
  name: string;
  payload?: unknown;
  /** The load of the page that the event must not outlive. */
  page?: string;
  /** Who always comes back as somebody else. */
  isFromGuest?: boolean;
  /** When a switch was turned. */
  turnedAt?: number;
}

interface Queue {
  owner: string;
  events: ClientEvent[];
}

/** Meant for the call as it stood at the click. After a reload the user is no longer in it, and it may be another. */
const CALL_COMMANDS = [
  'conference_reject',
  'conference_cancel',
  'conference_exit',
  'conference_record',
  'conference_raise_hand',
  'conference_lower_hand',
  'conference_lower_hand_all',
  'conference_set_temp_speaker',
  'conference_unset_temp_speaker',
  'conference_modify_participant_media',
  'conference_modify_all_participant_media',
  'conference_disconnect_user',
  'conference_spotlite',
  'conference_repeat_call',
  'conference_doc_sharing_start',
  'conference_doc_sharing_stop',
];

/** These say what is so right now; late, they would be wrong. */
const FLEETING_EVENTS = new Set(['keepalive', 'sendtyping', ...CALL_COMMANDS]);

/** They belong to what this page shows: a call that has begun, a list of people. After a reload nobody would be there. */
const PAGE_EVENTS = new Set(['conference_create', 'conference_answer', ...Object.values(SUBSCRIBE_USER_UPDATES_STATE)]);

/** Meant for what the user saw at the press. Later others may have pinned anew, or the user has chosen anew elsewhere. */
const SWITCHES = new Set([
  'set_donotdisturb',
  'pinned',
  'pinned_swap',
  'pinMessages',
  'unpinMessage',
  'unpinAllMessages',
  'add_reaction',
  'delete_reaction',
]);

/** No screen shows a switch as turned before the server says so. So whoever still wants it turns it again. */
const SWITCH_LIFE_MS = 60_000;

/** They can't be undone, and do no more when they come twice. So they stay until their line has proven alive. */
const REPEATABLE_EVENTS = new Set(['deleteMessage']);

/** What the user has done for good, whoever is signed in by the time the line is back. */
const LASTING_EVENTS = new Set([SEND_EVENT, FORWARD_EVENT, ...REPEATABLE_EVENTS]);

const THIS_PAGE = crypto.randomUUID();

const stored = new OwnedRecord<Pick<Queue, 'events'>>(LocalStorageSocketOutbox);

/** Takes over from page storage while that is full. */
let unstored: Queue | undefined;

/** Names the signed-in user on the present server, for what is kept in page storage. */
export function currentOwner(): string | undefined {
  const userId = loginUserManager.getUserId();
  return userId && loginUserManager.getToken() ? `${userId} ${config.APIHost}` : undefined;
}

function isStillMeant({ name, page = THIS_PAGE, turnedAt = 0 }: ClientEvent): boolean {
  return page === THIS_PAGE && (!SWITCHES.has(name) || Math.abs(Date.now() - turnedAt) < SWITCH_LIFE_MS);
}

function read(owner: string): ClientEvent[] {
  const { events } = (unstored?.owner === owner ? unstored : stored.read(owner)) ?? {};
  if (!Array.isArray(events)) return [];
  return events.filter((event) => typeof event?.name === 'string' && isStillMeant(event));
}

function write(queue: Queue): void {
  const { owner, events } = queue;
  try {
    if (events.length === 0) stored.remove(owner);
    else stored.write(owner, { events });
    unstored = undefined;
  } catch (error) {
    log.error('Socket events wait in memory only:', loggable(error));
    unstored = queue;
  }
}

type EventFilter = (event: ClientEvent) => boolean;

/** What something else has to come before. */
const heldBack = new Set<EventFilter>();

/**
 * Client events that wait for a logged-in connection, oldest first, for one user on one server.
 * They lie in page storage because the page reloads when the server is back.
 */
export const outbox = {
  /** Answers whether the event waits in here now. */
  add(event: ClientEvent): boolean {
    const owner = currentOwner();
    if (!owner || FLEETING_EVENTS.has(event.name)) return false;
    const isFromGuest = loginUserManager.getUserType() === USER_TYPES.EXTERNAL;
    const limits = {
      ...(PAGE_EVENTS.has(event.name) && { page: THIS_PAGE }),
      ...(SWITCHES.has(event.name) && { turnedAt: Date.now() }),
      ...(isFromGuest && { isFromGuest }),
    };
    write({ owner, events: [...read(owner), { ...event, ...limits }] });
    return true;
  },

  /** Whether the event stays in here although it has left. */
  mustKeep({ name }: ClientEvent): boolean {
    return REPEATABLE_EVENTS.has(name);
  },

  /** Until the answered way to let them go is called, such events wait in here, whatever the line. */
  holdBack(isMeant: EventFilter): () => void {
    heldBack.add(isMeant);
    return () => void heldBack.delete(isMeant);
  },

  isHeldBack: (event: ClientEvent): boolean => [...heldBack].some((isMeant) => isMeant(event)),

  events(): ClientEvent[] {
    const owner = currentOwner();
    return owner === undefined ? [] : read(owner);
  },

  has(isMeant: EventFilter): boolean {
    return this.events().some(isMeant);
  },

  /** `restOf` answers what stays in the place of such an event. */
  remove(isMeant: EventFilter, restOf: (event: ClientEvent) => ClientEvent[] = () => []): void {
    const owner = currentOwner();
    if (!owner || !this.has(isMeant)) return;
    write({ owner, events: read(owner).flatMap((event) => (isMeant(event) ? restOf(event) : event)) });
  },

  /** Hands the events to `send` until it answers false. What it did not take stays, and so does what may be repeated. */
  flush(send: (event: ClientEvent) => boolean, isMeant: EventFilter = () => true): void {
    const owner = currentOwner();
    if (!owner) return;
    let isOpen = true;
    const events = read(owner).filter((event) => {
      if (!isMeant(event) || this.isHeldBack(event)) return true;
      isOpen &&= send(event);
      return !isOpen || this.mustKeep(event);
    });
    write({ owner, events });
  },

  /** The user's messages and deletions leave at their next sign-in. All else was meant for the session that has ended. */
  endSession(): void {
    const owner = unstored?.owner ?? stored.owner;
    const isLasting = ({ name, isFromGuest }: ClientEvent) => LASTING_EVENTS.has(name) && !isFromGuest;
    if (owner) write({ owner, events: read(owner).filter(isLasting) });
  },
};
