import type { Ending } from '../../core/alerts';
import { APP_EVENTS, createEvents, eventBus } from '../../core/bus';

export const untilCallEnds: Ending = (close) => {
  const listener = createEvents().listenTo(eventBus, APP_EVENTS.CONFERENCE_END, close);
  return () => void listener.stopListening();
};
