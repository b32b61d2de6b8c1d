/** Follows what a dialog is about: calls `close` when that goes, and answers the way to stop following. */
export type Ending = (close: () => void) => () => void;

interface Emitter {
  on(names: string, listener: () => void): unknown;
  off(names: string, listener: () => void): unknown;
}

/** `untilEvent(view, 'remove')`: the dialog goes with its view. */
export function untilEvent(emitter: Emitter, names: string): Ending {
  return (close) => {
    emitter.on(names, close);
    return () => void emitter.off(names, close);
  };
}
