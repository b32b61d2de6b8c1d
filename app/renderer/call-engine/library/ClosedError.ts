/** The service has closed a way that was open. */
export class ClosedError extends Error {}
