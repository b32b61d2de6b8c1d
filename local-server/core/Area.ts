import type { Listener, ServedArea } from './Listener';
import type { ServerState, StoredArea } from './ServerState';

/** All that one subject adds to the server. `areas.ts` lists them; each step runs for all areas, in that order. */
export interface Area extends StoredArea, ServedArea {
  /** What a test can make the server do. Arguments and results are plain data, so that a page can turn them too. */
  knobs?(state: ServerState, listener: Listener): object;
}
