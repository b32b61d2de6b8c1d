/**
 * Runs calls one after the other; those that wait behind a failing one fail with it. Side by side, each call to a
 * locked credential store raises a prompt of its own, and the user would have to cancel them all.
 */
export function oneAtATime(): <Value>(call: () => Promise<Value>) => Promise<Value> {
  let last: Promise<unknown> | undefined;
  return (call) => {
    const turn = (last ?? Promise.resolve()).then(call).finally(() => {
      if (last === turn) last = undefined;
    });
    last = turn;
    return turn;
  };
}
