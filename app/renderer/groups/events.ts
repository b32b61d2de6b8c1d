/*
 * Adds the events of groups to the bus's BusEvents by declaration merging, so that each event name
 * is checked with its own arguments; none of it exists at run time.
 */
import type { APP_EVENTS } from '../core/bus';
import type { RoomRecord } from '../records/rooms';

declare module '../core/bus' {
  interface BusEvents {
    /** The user has just created it. */
    [APP_EVENTS.NEW_LOCAL_ROOM]: [room: RoomRecord];
    [APP_EVENTS.TOGGLE_NEW_GROUP]: [isOpen: boolean];
    [APP_EVENTS.DETAILS_CHANGE_PANEL_TITLE]: [title: string];
    [APP_EVENTS.DETAILS_CHANGE_ACTION_BUTTON_STATE]: [isHidden: boolean];
    [APP_EVENTS.CONFERENCE_PANEL_CHANGE_BUTTON_STATE]: [isSelecting: boolean];
  }
}
