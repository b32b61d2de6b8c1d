/*
 * Builds the gallery's scenes of the participants grid and of a participant's menu, all on sample
 * calls. `stage` and `inMenu` each take what is special about a scene and return the function that
 * draws it into a given place, so nothing is built before a scene is opened. The exported object
 * only names these functions.
 */
import $ from 'jquery';
import type { GalleryPage } from '../../../ui/GalleryPage';
import { ConferenceParticipantMenuView } from '../participant-menu';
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
    // Runs before the grid exists, so its first render already finds the prepared state and no
    // scene has to wait for the render pause.
    prepare(call);
    const holder = document.createElement('div');
    holder.className = 'conference-window__container';
    holder.style.cssText = 'display: flex; justify-content: end; width: 100%; height: 100%; min-height: 0';
    // The holder is in the page before the grid renders, because the grid finds it with `closest`
    // and toggles a class on it.
    place.append(holder);
    const grid = new ConferenceParticipantsView(call.gridOptions);
    holder.append(grid.el);
    grid.render();
    // An id without a tile is passed over, so these two also do for a scene with fewer people.
    for (const id of ['p1', 'p3']) grid.toggleMemberActiveClass(id, true);
  };

const CAMERA = { audio: true, video: true };

const inMenu =
  (choose: (menu: ConferenceParticipantMenuView) => void) =>
  (place: HTMLElement): void => {
    const { conference, state: conferenceState, members } = sampleCall(3, CAMERA);
    const model = members.get('p1');
    if (!model) return;
    // The statistics are written onto the member's own stream, which gives the scene figures
    // without a connection.
    Object.assign(model.get('participant')?.getMediaStream() ?? {}, {
      audioStatistics: { rtt: 45, bitrate: 36_000, delay: 210, losses: 0, level: 16, rate: 48_000 },
      videoStatistics: { rtt: 45, bitrate: 460_000, delay: 20, losses: 3, width: 640, height: 360, rate: 24 },
    });
    choose(new ConferenceParticipantMenuView({ model, conference, conferenceState, $targetEl: $(place) }));
  };

export default {
  scenes: {
    menu: inMenu((menu) => menu.render()),
    statistics: inMenu((menu) => menu.showConnectionQuality()),
    'problem report': inMenu((menu) => menu.reportUserProblem()),
    'remote control': inMenu((menu) => menu.sendRemoteControlRequest()),
    alone: stage(0, CAMERA),
    'four people': stage(3, CAMERA, ({ members, people, send }) => {
      // A name that looks like markup makes it visible whether the tile prints it as text.
      members.get('p2')?.set({ handRaisedAt: 1, name: '<img src=x onerror=alert(1)>' });
      send(people[3] as never, { audio: false, video: false });
    }),
    'a full page': stage(15, CAMERA, ({ people, send }) => {
      // With the user there are 16 people, four more than a mosaic page holds, so the arrow to the
      // next page is in the scene too.
      send(people[4] as never, { audio: false, video: false });
      send(people[7] as never, { screen: true });
    }),
    'the strip': stage(8, CAMERA, ({ state }) => state.set({ isMosaicVideo: false })),
    silence: stage(5, {}, undefined, { callType: 'conference' }),
  },
} satisfies GalleryPage;
