/*
 * Two scenes of the join modal: a group joined directly and a channel that needs approval.
 */
import type { GalleryPage } from '../../../ui/GalleryPage';
import { runServerVersion } from '../../core/helpers/serverVersion.fixture';
import { JoinGroupModalView } from './JoinGroupModalView';

runServerVersion('1.11.0');

/**
 * Eight users are two more than the preview draws; the two with a status come first, so they are
 * among those shown.
 */
const users = [3, 4, 0, 0, 0, 0, 0, 0].map((status, index) => ({ id: `user${index}`, status }));

const ask = (room: object, isAccessByRequest: boolean) => () => {
  // The room is spread last, so a scene can override the defaults.
  const chat = { _id: 'room', roomID: '3-room', users, ...room };
  new JoinGroupModalView({ chat, link: 'code', isAccessByRequest }).open();
};

export default {
  scenes: {
    group: ask({ name: 'Book club', description: 'One book a month, no spoilers' }, false),
    'channel-by-approval': ask({ name: 'A very long name '.repeat(8), readOnly: 1 }, true),
  },
} satisfies GalleryPage;
