import { canTakeKeys } from './fields';

const MARK = '[data-message-field]';

/** Wishes for another chat that are still on their way. */
const departures = new Set<object>();

/** Also those in which nobody can write at the moment. */
export const messageFields = () => [...document.querySelectorAll<HTMLElement>(MARK)];

/** The message field of the chat in sight: whatever nobody else asks for is written there. */
export function messageField(): HTMLElement | undefined {
  if (departures.size > 0) return undefined;
  return messageFields().find((field) => field.isContentEditable && canTakeKeys(field));
}

export const messageFieldAround = (place: Element): Element | null => place.closest(MARK);

/** Another chat is on its way, and no word may reach the one that is still open. Answers the way to stay there. */
export function leaveChat(): () => void {
  const departure = {};
  departures.add(departure);
  const focused = document.activeElement;
  if (focused instanceof HTMLElement && focused.matches(MARK)) focused.blur();
  return () => void departures.delete(departure);
}
