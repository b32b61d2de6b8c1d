import type { GalleryPage } from '../../../ui/GalleryPage';
import { openSampleWindow } from '../testing/sampleWindow';

type Window = Awaited<ReturnType<typeof openSampleWindow>>;
type Sent = Parameters<typeof openSampleWindow>[2];

const PRIVATE = { typeUnion: 1, roomID: '1-anna-ben', name: 'Ben Okafor' };
const CAMERA = { audio: true, video: true };
const LONG_NAME = 'A very long name '.repeat(8);

const stage =
  (others: number, sent: Sent, prepare: (window: Window) => void = () => {}, attributes = {}) =>
  async (place: HTMLElement) =>
    prepare(await openSampleWindow(place, others, sent, attributes));

function holdEverything({ people, send, holdPictures }: Window): void {
  const others = people.slice(1);
  others.forEach(holdPictures);
  send(others[0] as never, { screen: true });
}

export default {
  scenes: {
    mosaic: stage(5, CAMERA),
    alone: stage(0, CAMERA),
    'two people': stage(1, CAMERA),
    'twelve people and the members': stage(11, CAMERA, ({ view }) => view.toggleInfoPanel()),
    speaker: stage(5, CAMERA, ({ state }) => state.set({ isMosaicVideo: false })),
    'recorded, with raised hands and long names': stage(
      4,
      CAMERA,
      ({ state, members }) => {
        state.set({ isRecording: true, isHandRaised: true, raisedHands: 2 });
        members.get('p2')?.set({ handRaisedAt: 1, name: LONG_NAME });
      },
      { name: LONG_NAME },
    ),
    'pictures on their way': stage(3, CAMERA, holdEverything),
    'a screen on its way': stage(3, CAMERA, (window) => {
      holdEverything(window);
      window.state.set({ isMosaicVideo: false });
    }),
    'full video': stage(2, CAMERA, ({ state }) => state.set({ isMosaicVideo: false, isFullVideo: true })),
    'own screen shared': stage(2, CAMERA, ({ state, people, send }) => {
      send(people[0] as never, { screen: true });
      state.set({ isScreenShared: true, isMosaicVideo: false });
    }),
    docked: stage(1, CAMERA, undefined, PRIVATE),
    'docked without pictures': stage(1, { audio: true }, undefined, PRIVATE),
    small: stage(1, CAMERA, ({ view }) => view.onSmallScreen(), PRIVATE),
  },
} satisfies GalleryPage;
