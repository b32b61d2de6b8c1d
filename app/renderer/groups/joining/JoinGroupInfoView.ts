/*
 * Draws a room's preview from its RoomSummary alone: name, description, picture, member count and
 * a few members. It listens to nothing, so a changed summary shows only after another render.
 */
import { BaseView, View } from '../../components/view';
import type { AvatarRecord } from '../../connection/session';
import { pictureAvatar } from '../../contacts';
import { CASES, CONFERENCE_TYPES } from '../../core/consts';
import { checkStatusAdmin, checkStatusSpeaker, getFormattedStrWithChatTypeCase } from '../../core/helpers';
import type { RoomSummary } from '../../records/rooms';
import joinGroupInfoTemplate from './joinGroupInfoTemplate.hbs';

/**
 * Limits the pictures, not the count: with 12 users and no usersCount, six are drawn and the
 * number says 12.
 */
const SHOWN_MEMBERS = 6;

/**
 * A thumbnail "a.png" in "room" gives "room/a.png"; without an avatar or a thumbnail the result is
 * undefined.
 */
function pathOf(folder: string, avatar: AvatarRecord | undefined): string | undefined {
  const name = avatar?.thumbnail?.nameOnServer;
  return name && `${folder}/${name}`;
}

/** What somebody who is not yet a member may know of a room. */
@View({ className: 'join-group' })
export class JoinGroupInfoView extends BaseView<undefined, { chat: RoomSummary }> {
  render(): this {
    const { name, description, readOnly, avatar, supportedCallTypes, users, usersCount } = this.options.chat;
    // Matters only for a room that is not read-only, because readOnly wins below: a channel with
    // conference calls still gets the channel icon.
    const groupIcon = supportedCallTypes?.includes(CONFERENCE_TYPES.CONFERENCE)
      ? 'group-call-type-conference'
      : 'group';
    this.$el.html(
      joinGroupInfoTemplate({
        name,
        description,
        kindIcon: readOnly ? 'channel' : groupIcon,
        avatar: pictureAvatar(pathOf(readOnly ? 'group' : 'room', avatar), Boolean(readOnly)),
        usersTitle: getFormattedStrWithChatTypeCase(readOnly, 'chat-members', CASES.GENITIVE),
        usersCount: usersCount ?? users?.length,
        users: users?.slice(0, SHOWN_MEMBERS).map((user) => ({
          avatar: pictureAvatar(pathOf('user', user.avatar), false),
          isAdmin: checkStatusAdmin(user.status),
          isSpeaker: checkStatusSpeaker(user.status),
        })),
      }),
    );
    return this;
  }
}
