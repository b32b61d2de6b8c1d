import type { GalleryPage } from '../../ui/GalleryPage';
import { type ConferenceAttributes, ConferenceModel } from '../call-engine';
import { CallRequestView } from '.';

const outgoing = (call: ConferenceAttributes) => () => {
  const model = new ConferenceModel({ _id: 'call', direction: 2, ...call });
  new CallRequestView({ model }).render();
};

export default {
  scenes: {
    person: outgoing({ typeUnion: 1, name: 'Ben Okafor' }),
    group: outgoing({ typeUnion: 3, name: 'A very long name '.repeat(8), usersCount: 12 }),
  },
} satisfies GalleryPage;
