import type { Requests } from './Requests';

export interface JoinPageOptions {
  linkUrl: string;
  linkData: object;
  isLinkExpired: boolean;
  server?: string;
}

/** What the flows that enter from outside the page ask of the router. */
export interface RouterHost {
  /** Dropped at the next route and when the session ends. */
  readonly requests: Requests;
  /** Whether there is a session; it is ready for use afterwards. */
  restoreSession(): boolean;
  showJoinPage(options: JoinPageOptions): void;
  /** Takes the session's page off the screen, and nothing else. */
  leaveSession(): void;
  /** Takes a sign-in screen off the screen; the window then shows that it is working. */
  leaveSignIn(): void;
  handleUserLogout(callback?: () => void, keepLinkState?: boolean): void;
  /** The same without a word to the server. */
  forgetSession(callback?: () => void, keepLinkState?: boolean): void;
}
