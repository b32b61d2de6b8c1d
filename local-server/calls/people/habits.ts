import { perServer, Refusal, type ServerState } from '../../core';

const USUAL_PAUSE_MS = 2000;

export const habitsOf = perServer(
  ({ options }) => ({
    /** Until somebody picks up. Nobody does without it. */
    pauseMs: options.isDemo ? USUAL_PAUSE_MS : undefined,
    /** Calls that go on without anybody who has a client. */
    standing: new Set<string>(),
    timers: new Set<NodeJS.Timeout>(),
  }),
  ({ timers }) => {
    for (const timer of timers) clearTimeout(timer);
  },
);

/** Runs as a change of its own, and comes to nothing when the call has gone meanwhile. */
export function later(state: ServerState, delayMs: number, step: () => void): void {
  const { timers } = habitsOf(state);
  const timer = setTimeout(() => {
    timers.delete(timer);
    try {
      state.store.change(step);
    } catch (error) {
      if (!(error instanceof Refusal)) console.error('A sample person failed in a call', error);
    }
  }, delayMs);
  timers.add(timer);
}
