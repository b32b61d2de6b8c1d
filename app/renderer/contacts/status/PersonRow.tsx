import type { ReactNode } from 'react';
import { AVATAR_SIZE, FONT_TYPE, Typography } from '../../components/kit/basics';
import { Skeleton } from '../../components/kit/lists';
import { AvatarContainer } from '../../components/kit/resources';
import styles from './PersonRow.module.css';
import { type StatusFields, useUserStatus } from './useUserStatus';

interface PersonRowProps {
  person: StatusFields & { name: string; avatar: string };
  title?: string;
  badge?: ReactNode;
  onClick(): void;
}

export function PersonRow({ person, title = person.name, badge, onClick }: PersonRowProps) {
  const { formatTimestampToStatus } = useUserStatus();
  return (
    <button type="button" className={styles.row} onClick={onClick}>
      <AvatarContainer src={person.avatar} alt={person.name} size={AVATAR_SIZE.LG} aria-hidden />
      <span className={styles.lines}>
        <Typography component="span" typographyType={FONT_TYPE.HEADER_16_BOLD} withoutWrap>
          {title}
        </Typography>
        <Typography component="span" typographyType={FONT_TYPE.BODY_13} color="var(--color-descr)" withoutWrap>
          {formatTimestampToStatus(person)}
        </Typography>
      </span>
      {badge}
    </button>
  );
}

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
