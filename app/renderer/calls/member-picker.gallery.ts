/*
 * Opens the member picker in two gallery scenes without a server. Loading the module sets a sample
 * user; a scene then replaces the fetch of RoomUsersCollection and opens the picker for a group of
 * its size. The replacement has to be in place before the picker asks for members.
 */
import type { GalleryPage } from '../../ui/GalleryPage';
import { loginUserManager } from '../connection/session';
import { localizationManager } from '../core/i18n';
import { ChatModel } from '../records/chats';
import { RoomUsersCollection } from '../records/rooms';
import { openMemberPicker } from '.';

loginUserManager.setUser({ _id: 'anna', name: 'Anna Berg', type: 1 });

const NAMES = [
  'Ben Okafor',
  'Vera Lindqvist',
  'Clara Weiss',
  'A very long name '.repeat(8),
  'Daniel Osei',
  'Ewa Nowak',
];

/** The server's answer, as the gallery has none. */
function answerWith(usersCount: number): void {
  // The user is not among the members, hence one less: a group of 8 gives 7 entries.
  const members = Array.from({ length: Math.min(usersCount, 100) - 1 }, (_, index) => ({
    _id: `user${index}`,
    name: NAMES[index % NAMES.length],
    status: index === 1 ? 2 : 0,
    onlineStatus: index % 3 === 0 ? 1 : 0,
    lastSeen: Date.now(),
  }));
  // Set on the prototype, so that it reaches collections created later. The microtask lets fetch
  // return before its answer arrives, as with a real request.
  RoomUsersCollection.prototype.fetch = function (options) {
    queueMicrotask(() => {
      this.add(members as never);
      options?.success?.(this as never, { data: { list: members, total: usersCount - 1 } }, {});
    });
    return undefined as never;
  };
}

const picker = (usersCount: number) => () => {
  answerWith(usersCount);
  const room = { _id: 'team', usersCount };
  const text = localizationManager.get.bind(localizationManager);
  void openMemberPicker(
    new ChatModel({ chatId: 'team', chatType: 3, roomID: '3-team', room }),
    { title: text('select-call-members'), cancel: text('cancel'), call: text('call-up') },
    [],
  );
};

/**
 * The sizes lie on either side of the 20 up to which SelectCallMembersView starts with everybody.
 */
export default { scenes: { 'small group': picker(8), 'large group': picker(64) } } satisfies GalleryPage;
