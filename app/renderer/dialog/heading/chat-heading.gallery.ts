import type { GalleryPage } from '../../../ui/GalleryPage';
import { loginUserManager } from '../../connection/session';
import { runServerVersion } from '../../core/helpers/serverVersion.fixture';
import { type ChatAttributes, ChatModel } from '../../records/chats';
import { groupEntry, privateEntry } from '../../records/chats/chats.fixture';
import { recordCalls } from '../../testing/recordCalls';
import { ChatHeadingView } from '.';

const calls = recordCalls({ onClose() {} });
loginUserManager.setUser({ _id: 'anna', type: 1 });
runServerVersion('1.11.0');

const heading = (entry: ChatAttributes, prepare?: (chat: ChatModel) => unknown) => (place: HTMLElement) => {
  const model = new ChatModel(entry);
  prepare?.(model);
  place.append(new ChatHeadingView({ model }).render().$el.css('width', '100%')[0] as HTMLElement);
};

const room = (name: string, fields?: object) => groupEntry(name, {}, { usersCount: 12, ...fields });

export default {
  states: {
    person: heading(privateEntry('Ben Okafor', {}, { onlineStatus: 1 })),
    'with guests': heading(room('Spring release', { hasGuests: true })),
    typing: heading(room('Design'), (chat) =>
      chat.typingUsers.add(['Ben Okafor', 'Vera'].map((userName) => ({ userID: userName, userName }))),
    ),
    'a call is running': heading(room('All hands', { supportedCallTypes: ['conference'] }), ({ roomID }) =>
      calls.add(String(roomID)),
    ),
    'alone, under a long name': heading(room('A very long name '.repeat(18), { usersCount: 1 })),
    channel: heading(room('Company news', { readOnly: 1 })),
    'saved messages': heading({ chatType: 4, roomID: '4-anna' }),
  },
} satisfies GalleryPage;
