/*
 * Keeps listeners by event name and calls them synchronously in the order of registration; a
 * helper turns the next event into a promise.
 */
import type { EventMap, Events, Off } from '../api';

/** A listener that throws is reported as an uncaught error; it neither stops the others nor the runtime's own work. */
export class Emitter<Map extends EventMap> implements Events<Map> {
  private listeners: { [Name in keyof Map]?: Set<(...args: Map[Name]) => void> } = {};

  on<Name extends keyof Map>(event: Name, listener: (...args: Map[Name]) => void): Off {
    // A new wrapper for each registration lets the same function be registered twice, and each
    // returned function removes just its own entry.
    const entry = (...args: Map[Name]) => listener(...args);
    const entries = this.listeners[event] ?? new Set();
    this.listeners[event] = entries.add(entry);
    return () => void entries.delete(entry);
  }

  once<Name extends keyof Map>(event: Name, listener: (...args: Map[Name]) => void): Off {
    const off = this.on(event, (...args) => {
      // Removed before the call, so an emit from inside the listener does not reach it again.
      off();
      listener(...args);
    });
    return off;
  }

  emit<Name extends keyof Map>(event: Name, ...args: Map[Name]): void {
    const entries = this.listeners[event];
    if (!entries) return;
    // Listeners added during the round wait for the next one, and those removed during it are
    // skipped.
    for (const entry of [...entries]) {
      try {
        if (entries.has(entry)) entry(...args);
      } catch (error) {
        queueMicrotask(() => {
          throw error;
        });
      }
    }
  }

  protected hears(event: keyof Map): boolean {
    return Boolean(this.listeners[event]?.size);
  }

  protected forgetListeners(): void {
    this.listeners = {};
  }
}

export function nextEvent<Name extends string>(
  source: { once(event: NoInfer<Name>, listener: () => void): Off },
  event: Name,
): Promise<void> {
  return new Promise((resolve) => source.once(event, () => resolve()));
}
