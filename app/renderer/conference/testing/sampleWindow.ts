import { VeskoSDK, VeskoSDKOptions } from '../../call-engine';
// Its sheet gives the members panel its size.
import '../../chat-info';
import { ConferenceView } from '../window/ConferenceView';
import { rosterAnswer } from './panelCall';
import { sampleCall } from './sampleCall';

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

/** The whole window of a call with so many others. Sample people play the media session: no server is needed. */
export async function openSampleWindow(
  place: HTMLElement,
  others: number,
  sent: Parameters<typeof sampleCall>[1],
  attributes: object = {},
) {
  place.innerHTML = FRAME;
  const call = sampleCall(others, sent, { name: 'Weekly sync', usersCount: others + 3, status: 2, ...attributes });
  const [me, ...people] = call.people;
  Object.assign(me as object, { setMediaStream() {}, setSecondaryMediaStream() {} });
  const session = {
    getConference: () => ({ id: 'media', getMe: () => me, getParticipants: () => people }),
    setListener() {},
  };
  // A machine with devices opens them.
  await VeskoSDK.initialize(new VeskoSDKOptions());
  VeskoSDK.join = () => Promise.resolve(session) as never;
  const { conferenceParticipants: roster } = call.conference;
  roster.set(roster.parse(rosterAnswer(others + 1, false)));
  const view = new ConferenceView({ conferenceState: call.state });
  await view.initConference({ model: call.conference, isCallAnswer: true });
  view.render();
  return { view, ...call };
}
