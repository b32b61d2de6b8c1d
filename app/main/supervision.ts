/** What the project's commands and the host that they started tell each other. An installed host has no supervisor. */
export const Supervision = {
  /** To the supervisor: the start has ended with the main window on the screen. */
  started: 'started',
  /** To the supervisor: start me again once I have ended, so that the new host stays in the same terminal. */
  relaunch: 'relaunch',
  /** To the host: the pages were built anew. */
  reload: 'reload',
} as const;
