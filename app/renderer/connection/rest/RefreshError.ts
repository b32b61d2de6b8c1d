import type { RequestFailure } from './requests';

/** Why there is no new token. Its message and JSON hold nothing secret. */
export class RefreshError extends Error {
  override readonly name = 'RefreshError';
  /** Of the failed request; 0 when it got no answer. */
  readonly status?: number;

  /** When the session is not over, the server was only out of reach or out of order: the next request tries again. */
  constructor(
    readonly isSessionOver: boolean,
    failure?: RequestFailure,
  ) {
    super(isSessionOver ? 'The session has ended' : 'The server gave no new token');
    this.status = failure?.status;
  }
}
