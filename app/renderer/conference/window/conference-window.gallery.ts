import type { GalleryPage } from '../../../ui/GalleryPage';
import { VeskoSDK } from '../../call-engine';
import { sampleCall } from '../testing/sampleCall';
import { ConferenceView } from './ConferenceView';

type Call = ReturnType<typeof sampleCall>;
type Sent = Parameters<typeof sampleCall>[1];

const PRIVATE = { typeUnion: 1, roomID: '1-anna-ben', name: 'Ben Okafor' };
const CAMERA = { audio: true, video: true };

/** The places that the page keeps for the window, with a little of what lies around them. */
const FRAME = `
  <div class="content-wrapper" style="position: fixed; inset: 0; background: var(--main-header-bg-color)">
    <header class="header"><b style="flex: 1; padding: 0 16px">Nerlo-Cordo</b>
      <div id="conference-small-mode" class="header-conference conference conference--small handle-blur"></div></header>
    <div style="display: flex; flex: 1; justify-content: end; background: var(--basic-color)">
      <div id="chat-info-panel" class="info-panel-wrapper"><div class="info-panel">
        <div id="conference-modal-mode" class="conference conference--modal"></div></div></div></div>
    <div id="conference-full-mode" class="conference conference--full"></div>
  </div>`;

/** The media session is played by sample people: no server is needed. */
const stage =
  (others: number, sent: Sent, prepare: (view: ConferenceView, call: Call) => void, attributes = {}) =>
  async (place: HTMLElement) => {
    place.innerHTML = FRAME;
    const call = sampleCall(others, sent, { name: 'Weekly sync', usersCount: others + 3, status: 2, ...attributes });
    const [me, ...people] = call.people;
    Object.assign(me as object, { setMediaStream() {}, setSecondaryMediaStream() {} });
    const session = {
      getConference: () => ({ id: 'media', getMe: () => me, getParticipants: () => people }),
      setListener() {},
    };
    VeskoSDK.join = () => Promise.resolve(session) as never;
    const view = new ConferenceView({ conferenceState: call.state });
    await view.initConference({ model: call.conference, isCallAnswer: true });
    view.render();
    prepare(view, call);
  };

export default {
  scenes: {
    mosaic: stage(5, CAMERA, () => {}),
    speaker: stage(5, CAMERA, ({ state }) => state.set({ isMosaicVideo: false })),
    'full video': stage(2, CAMERA, ({ state }) => state.set({ isMosaicVideo: false, isFullVideo: true })),
    'own screen shared': stage(2, CAMERA, (view, { people, send }) => {
      send(people[0] as never, { screen: true });
      view.state.set({ isScreenShared: true, isMosaicVideo: false });
    }),
    docked: stage(1, CAMERA, () => {}, PRIVATE),
    'docked without pictures': stage(1, { audio: true }, () => {}, PRIVATE),
    small: stage(1, CAMERA, (view) => view.onSmallScreen(), PRIVATE),
  },
} satisfies GalleryPage;
