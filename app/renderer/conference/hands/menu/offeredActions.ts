/*
 * Decides which entries a participant's menu holds, from the roles of both sides and the person's
 * media and hand. The roles are reduced to a few flags, then each action gets a rule that counts
 * as met when it is truthy.
 */
import type { RaisedHand } from '../../../calls';
import { checkStatusAdmin, checkStatusSpeaker } from '../../../core/helpers';
import { USER_TYPE } from '../../../records/users';
import type { participantMenuTranslations } from '../../participant-menu';

export type ParticipantAction = keyof typeof participantMenuTranslations;

export interface MenuUser {
  userId: string;
  /** The role bits in the conference's room, once the server has told them. */
  role?: number;
}

/** What the viewer may do to somebody whose hand is up, in the menu's order. */
export function offeredActions(
  user: RaisedHand,
  { userId, role }: MenuUser,
  isConference: boolean,
): ParticipantAction[] {
  const { userStatus, media, secondaryMedia, handRaisedAt, isTempSpeaker } = user;
  const isMe = user._id === userId;
  const [isAdmin, isSpeaker] = [checkStatusAdmin(userStatus), checkStatusSpeaker(userStatus)];
  const isViewerAdmin = checkStatusAdmin(role);
  const isManaged = !isMe && isViewerAdmin;
  // An admin leads in both kinds of call; a speaker does so in a conference alone, and not over an
  // admin.
  const isLed = isViewerAdmin || (checkStatusSpeaker(role) && isConference && !isAdmin);
  const hasNoRight = isConference && !isMe && isLed && !isSpeaker;

  // The `Record` type demands a rule for every action. Values such as 0 or undefined simply leave
  // the entry out.
  const rules: Record<ParticipantAction, unknown> = {
    'micro-off': isManaged && media?.audio,
    'camera-off': isManaged && media?.video,
    'share-screen-off': isManaged && secondaryMedia?.video,
    'lower-hand': handRaisedAt && (isMe || isLed),
    'make-admin': isManaged && !isAdmin && user.type === USER_TYPE.DEFAULT,
    'demoted-admin': isManaged && isAdmin,
    'make-speaker': isManaged && isConference && !isAdmin && !isSpeaker,
    'demoted-speaker': isManaged && isConference && !isAdmin && isSpeaker,
    'make-temp-speaker': hasNoRight && !isTempSpeaker,
    'demoted-temp-speaker': hasNoRight && isTempSpeaker,
    'participant-disconnect': isManaged,
    'delete-member': isManaged,
  };
  // String keys keep the order they were written in, so moving a rule moves its entry in the menu.
  return (Object.keys(rules) as ParticipantAction[]).filter((action) => rules[action]);
}
