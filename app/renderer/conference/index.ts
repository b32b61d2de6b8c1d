/** The window and the media session load with the first call. */
export const loadConferenceView = async () => (await import('./window/ConferenceView')).ConferenceView;
