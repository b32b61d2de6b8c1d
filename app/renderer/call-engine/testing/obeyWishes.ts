import type { ConferenceStateModel } from '..';

/** Microphone and camera for a state without a call: they do at once what is wished for. */
export function obeyWishes(state: ConferenceStateModel): ConferenceStateModel {
  const obey = () =>
    state.set({
      microphoneUse: state.get('microphone') ? 'on' : 'off',
      cameraUse: state.get('camera') ? 'on' : 'off',
    });
  state.on('change:microphone change:camera', obey);
  obey();
  return state;
}
