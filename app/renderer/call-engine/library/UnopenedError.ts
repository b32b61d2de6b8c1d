/** The service has agreed to a way for the media, but it has not opened. */
export class UnopenedError extends Error {}
