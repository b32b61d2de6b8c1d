/*
 * Asks whether a link may go although people wait behind it, and leaves the removal itself to the
 * caller.
 */
import { ask, type Ending } from '../../core/alerts';
import { CASES } from '../../core/consts';
import { getFormattedStrWithChatTypeCase } from '../../core/helpers';
import { localizationManager } from '../../core/i18n';

/** For a link behind which people wait: its removal rejects them. */
export function confirmLinkRemoval(
  room: { isChannel: unknown; name?: string | null },
  until: Ending[],
): Promise<boolean | undefined> {
  // The result may be undefined as well as a boolean, so callers go on only when it is truthy; a
  // question that ended without an answer removes nothing.
  return ask({
    title: localizationManager.get('access-requests-remove-link-title'),
    subtitle: room.name,
    message: getFormattedStrWithChatTypeCase(room.isChannel, 'access-requests-remove-link-message', CASES.ACCUSATIVE),
    answers: [{ title: localizationManager.get('ok'), isDanger: true }],
    until,
  });
}
