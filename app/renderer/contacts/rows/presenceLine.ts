import { dayjs } from '../../core/formats';
import type { ChatUser } from '../../records/chats';

type Line = 'in-call' | 'online' | 'not-yet-online' | 'last-seen-today' | 'last-seen-yesterday';

/** Where a person is, or when they were last here. Each kind of row has its own words for it. */
export function presenceLine(
  { lastSeen, onlineStatus, inCall, showCallStatus }: ChatUser,
  say: (line: Line, values?: Record<string, string>) => string,
): string {
  if (inCall && showCallStatus) return say('in-call');
  if (onlineStatus) return say('online');
  if (!lastSeen) return inCall ? '' : say('not-yet-online');

  const seen = dayjs(lastSeen);
  const time = seen.format('LT');
  if (seen.isSame(dayjs().subtract(1, 'day'), 'day')) return say('last-seen-yesterday', { chatDate: time });
  return say('last-seen-today', { dateChat: seen.isSame(dayjs(), 'day') ? '' : seen.format('LL'), timeChat: time });
}
