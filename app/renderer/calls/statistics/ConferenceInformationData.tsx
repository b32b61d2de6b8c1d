/*
 * Lists the start, duration and number of participants of one conference as pairs of label and
 * value. Without a conference each value gives way to a skeleton line and the list is marked busy,
 * so the labels stay in place while the data loads.
 */
import type { ReactNode } from 'react';
import { Icon } from '../../components/kit/icons';
import { Skeleton } from '../../components/kit/lists';
import { useDateTimeFormat } from '../../core/i18n';
import type { ConferenceStatistics } from '../api';
import styles from './ConferenceInformation.module.css';
import { conferenceInformationTranslations } from './conferenceInformationTranslations';

function Figure({ label, icon, children }: { label: string; icon: ReactNode; children: ReactNode }) {
  return (
    <div className={styles.item}>
      <dt>{label}:</dt>
      <dd className={styles.value}>
        <span className={styles.icon}>{icon}</span>
        {children}
      </dd>
    </div>
  );
}

/** The conference in three figures; without one, their placeholders. */
export function ConferenceInformationData({ conference }: { conference?: ConferenceStatistics }) {
  const { t } = conferenceInformationTranslations();
  const { formatDate, formatTime, formatDuration } = useDateTimeFormat();
  // Stays undefined without a conference, which lets ?? fall back to the placeholder below.
  const started =
    conference && `${formatDate(conference.created)}, ${formatTime(conference.created, { fullFormat: true })}`;
  // The count is joined to it by ?? as well, so 0 would be shown as a number and not as a
  // placeholder.
  const placeholder = <Skeleton.Line />;
  return (
    <dl className={styles.list} aria-busy={!conference}>
      <Figure label={t('conference-start-time')} icon={<Icon.Clock />}>
        {started ?? placeholder}
      </Figure>
      <Figure label={t('conference-duration')} icon={<Icon.ClockArrow />}>
        {conference ? formatDuration(conference.duration) : placeholder}
      </Figure>
      <Figure label={t('conference-participants')} icon={<Icon.Participants />}>
        {conference?.connectedUsersCount ?? placeholder}
      </Figure>
    </dl>
  );
}
