export type { DeviceProvider, MediaStreamService, StreamRender } from './devices';

// The application's own devices take the place of the library's, which they extend.
export { Camera, type CameraChoice, type DeviceChoice, type DeviceRecord, deviceServices, Microphone } from './devices';
export { EffectFactory } from './effects';
export * from './library';
export { conferenceRecordingTranslations } from './recording/conferenceRecordingTranslations';
