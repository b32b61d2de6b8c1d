import type Backbone from 'backbone';
import type { ContextMenuItem } from '../../components/context-menu';
import type { AnyChat } from '../../records/chats';
import type { AccessRequestCountModel } from '../../records/rooms';

/** Worked out anew for every opening, from the records as they are then. */
export interface MemberMenuEntry extends ContextMenuItem {
  isOffered: unknown;
}

/** A member of a room or a participant of its conference, which keep their role under different names. */
export type Member = Backbone.Model & { getUserStatus(): number | undefined; setUserStatus(status: number): void };

interface CommonOptions {
  /** Without a position, as from a key, the menu stands at its target. */
  event?: { clientX?: number; clientY?: number };
  $targetEl: JQuery;
  chatId?: string;
  /** The room's calls are conferences, with speakers and listeners. */
  isConference?: boolean;
  /** The viewer's own record among the caller's members. */
  getCurrentUser?(): Backbone.Model | undefined;
  checkCurrentUserAdmin(): boolean;
  checkCurrentUserSpeaker?(): boolean;
}

export interface LinkMenuOptions extends CommonOptions {
  model: AnyChat;
  externalLinkMenu: true;
  accessRequestsCount?: AccessRequestCountModel;
}

export interface MemberMenuOptions extends CommonOptions {
  model: Member;
  externalLinkMenu?: false;
  /** In the group's form, which neither a chat nor a call shall interrupt. */
  isEdit?: boolean;
  hasActiveCall?: boolean;
  isActiveConference?: boolean;
  confId?: string;
  conferenceState?: Backbone.Model;
  userConnectionState?: string;
  mediaState?: { camera?: unknown; micro?: unknown; screenShared?: unknown; docSharingId?: string | null };
  isCallRepeated?: boolean;
}
