/*
 * Draws a person as one button with picture, name, workplace, status line and an optional badge,
 * in a large or a compact size. The status line comes from `useUserStatus` and the dot from
 * `useUserMood`, both worked out from the same `person`, so the caller passes the record and no
 * finished texts. `PersonPlaceholder` stands in for such a row while there is no person to draw.
 */
import clsx from 'clsx';
import type { MouseEvent, ReactNode } from 'react';
import { AVATAR_SIZE, FONT_TYPE, Typography, UserStatus } from '../../components/kit/basics';
import { Skeleton } from '../../components/kit/lists';
import { AvatarContainer } from '../../components/kit/resources';
import type { UserPresence } from '../../core/helpers';
import { type Workplace, workplaceOf } from '../../records/users';
import styles from './PersonRow.module.css';
import { useUserMood } from './useUserMood';
import { type StatusFields, useUserStatus } from './useUserStatus';

interface PersonRowProps {
  /**
   * The fields for status, mood and workplace come together here because the row hands the whole
   * record to the helper of each.
   */
  person: StatusFields & UserPresence & Workplace & { name: string; avatar: string };
  /**
   * Replaces the visible name only. The picture's alternative text stays `person.name`.
   */
  title?: string;
  badge?: ReactNode;
  /** As high as the rows of the side panels, with the dot of the mood on the picture. */
  isCompact?: boolean;
  /** Enter in a search box picks it. */
  isMarked?: boolean;
  onClick(event: MouseEvent): void;
}

/**
 * `isMarked` false becomes undefined because React would write `data-marked="false"`, and a style
 * that asks merely for the attribute would then match unmarked rows as well.
 */
export function PersonRow({ person, title = person.name, badge, isCompact, isMarked, onClick }: PersonRowProps) {
  // Called without a label, so a guest who looks at another guest reads "External user" here.
  const { formatTimestampToStatus } = useUserStatus();
  // Worked out in both sizes but drawn in the compact one alone. Undefined leaves the picture
  // without a dot.
  const mood = useUserMood(person);
  return (
    <button
      type="button"
      className={clsx(styles.row, isCompact && styles.compact)}
      data-marked={isMarked || undefined}
      onClick={onClick}
    >
      <span className={styles.picture}>
        <AvatarContainer
          src={person.avatar}
          alt={person.name}
          size={isCompact ? AVATAR_SIZE.MD : AVATAR_SIZE.LG}
          aria-hidden
        />
        {isCompact && mood && <UserStatus className={styles.mood} userStatusType={mood} />}
      </span>
      <span className={styles.lines}>
        <span className="contact-details__left">
          <Typography
            component="span"
            typographyType={isCompact ? FONT_TYPE.BODY_13_BOLD : FONT_TYPE.HEADER_16_BOLD}
            withoutWrap
          >
            {title}
          </Typography>
          <span className="contact-header__place">{workplaceOf(person)}</span>
        </span>
        <Typography
          component="span"
          typographyType={isCompact ? FONT_TYPE.BODY_12 : FONT_TYPE.BODY_13}
          color="var(--color-descr)"
          withoutWrap
        >
          {formatTimestampToStatus(person)}
        </Typography>
      </span>
      {badge}
    </button>
  );
}

/**
 * Hidden from screen readers, since the grey shapes carry no information. It takes no props and so
 * can be drawn before anything is known of the person.
 */
export function PersonPlaceholder() {
  return (
    <div className={styles.placeholder} aria-hidden="true">
      <Skeleton.Circle className={styles.circle} />
      <div className={styles.lines}>
        <Skeleton.Line />
        <Skeleton.Line />
      </div>
    </div>
  );
}
