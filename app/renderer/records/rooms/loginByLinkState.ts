import { LocalStorageLoginByLinkState } from '../../core/consts';
import { localStorageManager } from '../../core/storage';
import type { RoomSummary } from './records';

interface LoginByLinkState {
  /** False while a join waits for the user's answer. */
  isJoinGroupByLinkCompleted?: boolean;
  chatModel?: RoomSummary;
  linkUrl?: string;
  isAccessByRequest?: boolean;
  /** False asks the chats page to open `roomID`, once. */
  isChatOpenedByLink?: boolean;
  roomID?: string | null;
  /** The failure code of a link that is no good, until it has been shown. */
  isLinkExpired?: number;
}

/** How far joining by a link has got. It lies in page storage, so that the flow survives a reload. */
export const loginByLinkState = {
  read(): LoginByLinkState {
    return localStorageManager.getRecord<LoginByLinkState>(LocalStorageLoginByLinkState) ?? {};
  },

  /** A field that is given as undefined is removed. */
  merge(changes: LoginByLinkState): void {
    localStorageManager.setAsJson(LocalStorageLoginByLinkState, { ...loginByLinkState.read(), ...changes });
  },
};
