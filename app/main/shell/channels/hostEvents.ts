export const ApplicationStateServiceEvent = {
  userLoggedIn: 'user-logged-in',
  userLoggedOut: 'user-logged-out',
} as const;

/** The messenger page has loaded, for the first time or anew. */
export const RENDERER_INITIALIZE = 'renderer-initialize';

/** Raised and heard inside the host. No page can send these, as they are not declared as channels. */
export type HostEvent =
  (typeof ApplicationStateServiceEvent)[keyof typeof ApplicationStateServiceEvent] | typeof RENDERER_INITIALIZE;
