import { CASES } from '../../core/consts';
import { getFormattedStrWithChatTypeCase } from '../../core/helpers';
import { localizationManager } from '../../core/i18n';
import { askFirst } from '../askFirst';

/** For a link behind which people wait: its removal rejects them. */
export function confirmLinkRemoval(isChannel: unknown, remove: () => unknown, keep?: () => void): void {
  const title = localizationManager.get('access-requests-remove-link-title');
  const message = getFormattedStrWithChatTypeCase(isChannel, 'access-requests-remove-link-message', CASES.ACCUSATIVE);
  askFirst({ title, message, isDanger: true }, remove, keep);
}
