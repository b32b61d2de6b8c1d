export interface RecordedRequest {
  method: string;
  /** As it was sent, without the query: "/api/v2/user/signin". */
  path: string;
  /** With its "?", or empty. */
  search: string;
  headers: Record<string, string | string[] | undefined>;
  /** Parsed when it is JSON, else text. */
  body: unknown;
  /** Absent while unanswered; 0 when the line was dropped instead. */
  status?: number;
}

interface RecordedEvent {
  /** Position in `connections`. */
  connection: number;
  from: 'client' | 'server';
  name: string;
  payload: unknown;
}

export interface RecordedConnection {
  engineProtocol: number;
  isOpen: boolean;
  /** Set once the connection has logged in. */
  userId?: string;
}

export interface Mail {
  to: string;
  code: string;
}

/** Everything that passed through the server, oldest first. */
export interface ServerRecord {
  requests: RecordedRequest[];
  events: RecordedEvent[];
  connections: RecordedConnection[];
  mails: Mail[];
  /** Every token, key and password that was issued or received: what no log may hold. */
  secrets: string[];
}

export function emptyRecord(): ServerRecord {
  return { requests: [], events: [], connections: [], mails: [], secrets: [] };
}
