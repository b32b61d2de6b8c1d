import type { GalleryPage } from '../../ui/GalleryPage';
import {
  type ConferenceAttributes,
  ConferenceModel,
  type ConferenceStateAttributes,
  ConferenceStateModel,
} from '../call-engine';
import { obeyWishes } from '../call-engine/testing/obeyWishes';
import { recordCalls } from '../testing/recordCalls';
import { ConferenceFinishView } from './finish';
import { ConferencePanelView } from './tools';

recordCalls({ onClose() {} });

const call = (attributes: Partial<ConferenceAttributes>) =>
  new ConferenceModel({ _id: 'call', roomID: '3-team', typeUnion: 3, userStatus: 2, active: true, ...attributes });

const buttons =
  (...sizes: number[]) =>
  (place: HTMLElement) => {
    for (const size of sizes) {
      for (const userStatus of [0, 2]) {
        place.append(
          new ConferenceFinishView({ conference: call({ userStatus }), roomID: '3-team', size }).render().el,
        );
      }
    }
  };

const panel =
  (isOn: boolean, attributes: Partial<ConferenceAttributes>, state: Partial<ConferenceStateAttributes> = {}) =>
  (place: HTMLElement) => {
    const model = obeyWishes(new ConferenceStateModel({ camera: isOn, microphone: isOn, speaker: isOn, modal: true }));
    model.set(state);
    place.append(new ConferencePanelView({ model, conference: call(attributes) }).render().el);
  };

export default {
  states: {
    'hanging up, for a member and an administrator': buttons(45, 36, 24),
    'all devices on': panel(true, {}),
    'devices that are being opened': panel(true, {}, { cameraUse: 'opening', microphoneUse: 'opening' }),
    'a screen that is shared': panel(true, {}, { isScreenShared: true }),
    'all devices off': panel(false, { typeUnion: 1 }),
    'a call that rings': panel(true, { active: false }),
    listening: panel(true, { callType: 'conference', userStatus: 0 }),
  },
  scenes: {
    'for whom the call ends'(place) {
      const { el } = new ConferenceFinishView({ conference: call({}), roomID: '3-team' }).render();
      place.append(el);
      el.click();
    },
  },
} satisfies GalleryPage;
