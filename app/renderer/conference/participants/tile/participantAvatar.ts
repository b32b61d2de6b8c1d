import defaultAvatar from '../../../../../assets/images/default-avatar.svg';
import type { ConferenceMemberModel } from '../../../call-engine';
import { config } from '../../../core/config';
import { getLetters, getUserColor } from '../../../core/helpers';

/** A member's picture, as a path below "/api/v2/avatar/". The server draws initials for those who have none. */
export function participantAvatar(member: ConferenceMemberModel): string {
  const thumbnail = member.get('avatar')?.thumbnail?.nameOnServer;
  if (thumbnail) return `group/${encodeURIComponent(thumbnail)}`;
  const name = member.shownName;
  const initials = encodeURIComponent(getLetters(name));
  return `/user/attach/avatar/default?width=256&height=256&hexcolor=0x${getUserColor(name, false)}&initials=${initials}`;
}

export function participantAvatarAddress(member: ConferenceMemberModel): string {
  return `${config.APIHost}/api/v2/avatar/${participantAvatar(member)}`;
}

/** For the pictures in `element` that never come. */
export function replaceLostAvatars(element: Element): void {
  const replace = ({ target }: Event) => {
    if (!(target instanceof HTMLImageElement) || target.getAttribute('src') === defaultAvatar) return;
    target.src = defaultAvatar;
  };
  // Capturing, because these events don't bubble.
  element.addEventListener('error', replace, true);
}
