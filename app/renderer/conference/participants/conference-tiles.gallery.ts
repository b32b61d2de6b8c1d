import type { GalleryPage } from '../../../ui/GalleryPage';
import { sampleCall } from '../testing/sampleCall';
import { ConferenceParticipantsView } from './ConferenceParticipantsView';

type Prepare = (call: ReturnType<typeof sampleCall>) => void;

/** A window's container around the grid, in the look that the window gives it. */
const stage =
  (others: number, sent: Parameters<typeof sampleCall>[1], prepare: Prepare = () => {}, attributes = {}) =>
  (place: HTMLElement) => {
    const call = sampleCall(others, sent, attributes);
    place.style.cssText = 'position: fixed; inset: 0; display: flex; padding: 12px; background: var(--basic-color)';
    place.dataset.theme = 'dark';
    prepare(call);
    const holder = document.createElement('div');
    holder.className = 'conference-window__container';
    holder.style.cssText = 'display: flex; justify-content: end; width: 100%; height: 100%; min-height: 0';
    place.append(holder);
    const grid = new ConferenceParticipantsView(call.gridOptions);
    holder.append(grid.el);
    grid.render();
    for (const id of ['p1', 'p3']) grid.toggleMemberActiveClass(id, true);
  };

const CAMERA = { audio: true, video: true };

export default {
  scenes: {
    alone: stage(0, CAMERA),
    'four people': stage(3, CAMERA, ({ members, people, send }) => {
      members.get('p2')?.set({ handRaisedAt: 1, name: '<img src=x onerror=alert(1)>' });
      send(people[3] as never, { audio: false, video: false });
    }),
    'a full page': stage(15, CAMERA, ({ people, send }) => {
      send(people[4] as never, { audio: false, video: false });
      send(people[7] as never, { screen: true });
    }),
    'the strip': stage(8, CAMERA, ({ state }) => state.set({ isMosaicVideo: false })),
    silence: stage(5, {}, undefined, { callType: 'conference' }),
  },
} satisfies GalleryPage;
