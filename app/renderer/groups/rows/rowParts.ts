/*
 * Describes what a member's menu is given and what it can do, with a holder for its class that
 * starts empty.
 */
import type { PersonModel } from '../../records/users';

export interface MemberMenuOptions {
  model: PersonModel;
  event?: JQuery.TriggeredEvent;
  chatId?: string;
  isConference: boolean;
  isActiveConference: boolean;
  hasActiveCall: boolean;
  isEdit: boolean;
  $targetEl: JQuery;
  /**
   * A function, as are the two checks below, so the answer can follow changes in rights.
   */
  getCurrentUser(): PersonModel | undefined;
  checkCurrentUserAdmin(): boolean;
  checkCurrentUserSpeaker(): boolean;
}

interface MemberMenu {
  getAvailableContextMenuItems(): unknown[];
  render(): unknown;
  remove(): unknown;
}

/** Without the menu a row shows no "more" button. */
export const rowParts: { GroupMembersMenuView?: new (options: MemberMenuOptions) => MemberMenu } = {};
