/** Follows what a dialog is about: calls `close` when that goes, and answers the way to stop following. */
export type Ending = (close: () => void) => () => void;

interface Emitter {
  on(names: string, listener: () => unknown): unknown;
  off(names: string, listener: () => unknown): unknown;
}

/** `untilEvent(view, 'remove')`: the dialog goes with its view. */
export function untilEvent(emitter: Emitter, names: string): Ending {
  return (close) => {
    emitter.on(names, close);
    return () => void emitter.off(names, close);
  };
}

export function untilTime(durationMs: number): Ending {
  return (close) => {
    const timer = setTimeout(close, durationMs);
    return () => clearTimeout(timer);
  };
}
