export * from './library';
export { conferenceRecordingTranslations } from './recording/conferenceRecordingTranslations';
