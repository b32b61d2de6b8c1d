/*
 * Draws who wrote a message: the name in the author's colour, a header that holds it, and the
 * avatar. The message context decides what is visible and who the active user is, and supplies the
 * function that opens a profile.
 */
import clsx from 'clsx';
import type { CSSProperties, MouseEvent } from 'react';
import { AVATAR_SIZE, Link } from '../../../components/kit/basics';
import { AvatarContainer } from '../../../components/kit/resources';
import { MESSAGE_AVATAR_TYPE, type MessageUser } from '../../../records/messages';
import { useMessageContext } from '../../entities/MessageContext';
import styles from './fragments.module.css';

interface UserNameProps {
  user: MessageUser | null | undefined;
  /**
   * Quotes set this to false, since their name already stands inside a link.
   */
  isClickable?: boolean;
  className?: string;
}

/** Gives the element an `--author-ink` that can be read in the present theme. */
export function authorColor(user: MessageUser | undefined): CSSProperties | undefined {
  // Six hex digits are accepted, with or without 0x: 0x1a2b3c becomes #1a2b3c. A shorter, missing
  // or otherwise written colour gives undefined, and no style is set.
  const digits = /^(?:0x)?([\da-f]{6})$/i.exec(user?.color ?? '')?.[1];
  return digits ? ({ '--author-color': `#${digits}` } as CSSProperties) : undefined;
}

export function MessageFragmentUserName({ user, isClickable = true, className }: UserNameProps) {
  const { activeUserId, openUserProfile } = useMessageContext();
  if (!user) return null;
  const { _id, name, isDeleted } = user;
  // A plain span replaces the link when there is no profile to open: no id, the active user, a
  // deleted user, or a caller that forbids the click.
  if (!_id || _id === activeUserId || isDeleted || !isClickable) {
    return (
      <span className={clsx('message__user message__user--disabled', className)} style={authorColor(user)}>
        {name}
      </span>
    );
  }
  const open = (event: MouseEvent) => {
    // The name can lie within something clickable, which must not react as well.
    event.stopPropagation();
    openUserProfile(_id);
  };
  return (
    <Link className={clsx('message__user', styles.name, className)} style={authorColor(user)} onClick={open}>
      {name}
    </Link>
  );
}

MessageFragmentUserName.Header = function Header({ user }: UserNameProps) {
  // The context hook comes first in the condition so that it runs even when user is missing.
  if (!useMessageContext().isAvatarVisible || !user) return null;
  return (
    <div className={clsx('message__header', styles.header)}>
      <MessageFragmentUserName user={user} />
    </div>
  );
};

/** Without a picture it is the default one, so that the bubbles of a run line up. */
export function MessageFragmentAvatar({ avatarSrc }: { avatarSrc: string | undefined }) {
  const { isAvatarVisible, avatarType } = useMessageContext();
  // Both conditions are needed: the avatar must be visible and be of the user type.
  if (!isAvatarVisible || avatarType !== MESSAGE_AVATAR_TYPE.USER) return null;
  return <AvatarContainer className={styles.avatar} size={AVATAR_SIZE.CHAT} src={avatarSrc} />;
}
