import { createEvents } from './createEvents';
import type { BusEvents } from './raised';
import type { EventName, Handler, TypedEmitter } from './TypedEmitter';

type Registration = {
  [Name in EventName<BusEvents>]: { events: Name; callback: Handler<BusEvents, Name> };
}[EventName<BusEvents>];

const emitter = createEvents();

/** The page's global event bus. Handlers run inside `trigger`, in the order of their registration. */
export const eventBus = Object.assign(emitter as unknown as TypedEmitter<BusEvents>, {
  /** Removes each callback from its event, whatever context it was registered with. */
  findAndRemoveRegisteredEvents(registrations: Registration[]): void {
    for (const { events, callback } of registrations) emitter.off(events, callback);
  },
});
