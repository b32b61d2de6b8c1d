import type { TypingUsersCollection } from '../../../connection/rest';
import { TYPING_STATE } from '../../../core/consts';
import { getSendTypeName } from '../../../core/helpers';
import { localizationManager } from '../../../core/i18n';

/** Plain texts: the header is a user's name. */
export interface TypingText {
  isTyping: true;
  /** More than one user types. */
  typingUsersLength: boolean;
  typingTextUsers: string;
  messageHeader: string;
  messageText?: string;
}

function describeActivity(entries: TypingUsersCollection): string {
  const actions: (string | undefined)[] = entries.pluck('action');
  return actions.every((action) => action && action !== TYPING_STATE.TYPING)
    ? `${localizationManager.getPluralisation('sends-plural', 1)} ${getSendTypeName(actions[0])}`
    : localizationManager.getPluralisation('typings-plural', actions.length);
}

export function typingText(entries: TypingUsersCollection, isPrivate: boolean): TypingText {
  const others = entries.length - 1;
  return {
    isTyping: true,
    typingUsersLength: others > 0,
    typingTextUsers:
      others > 0 ? localizationManager.getPluralisationAndFormatting('users-send-description', others, others) : '',
    messageHeader: isPrivate ? '' : (entries.first()?.get('userName') ?? ''),
    ...(entries.length > 0 && { messageText: describeActivity(entries) }),
  };
}
