import type Backbone from 'backbone';
import { createEvents } from './createEvents';

export interface Registration {
  events: string;
  callback: Backbone.EventHandler;
}

/** The page's global event bus. Handlers run inside `trigger`, in the order of their registration. */
export const eventBus = Object.assign(createEvents(), {
  /** Removes each callback from its event, whatever context it was registered with. */
  findAndRemoveRegisteredEvents(registrations: Registration[]): void {
    for (const { events, callback } of registrations) eventBus.off(events, callback);
  },
});
