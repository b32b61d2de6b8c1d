/*
 * Renders the participants of a conference as a table that grows page by page. The query's result
 * is passed in whole: its flat data gives the rows, and its paging flags drive a last row that
 * useNextPageInView watches. Once that row is seen, the next page is fetched and its participants
 * appear above it; when no page is left, the row is gone.
 */
import { AVATAR_SIZE } from '../../components/kit/basics';
import { Icon } from '../../components/kit/icons';
import { Table, useNextPageInView } from '../../components/kit/lists';
import { AvatarContainer } from '../../components/kit/resources';
import { useDateTimeFormat } from '../../core/i18n';
import { USER_TYPE } from '../../records/users';
import type { ConferenceParticipantStatistics } from '../api';
import styles from './ConferenceInformation.module.css';
import { conferenceInformationTranslations } from './conferenceInformationTranslations';
import type { useConferenceStatistics } from './useConferenceStatistics';

/**
 * These are translation keys, and their order has to match the cells of ParticipantRow. Their
 * number also spans the fetch row over the whole table, while the modal's skeleton states its 5
 * columns separately.
 */
const COLUMNS = [
  'participant-name',
  'connection-type',
  'connection-time',
  'disconnection-time',
  'duration-of-presence',
] as const;

/**
 * Leads from a participant's type to a translation key; both kinds of phone share one text.
 */
const CONNECTION_TYPES = {
  [USER_TYPE.DEFAULT]: 'connected-inner',
  [USER_TYPE.EXTERNAL]: 'connected-by-link',
  [USER_TYPE.PHONE]: 'connected-by-phone',
  [USER_TYPE.EXTERNAL_PHONE]: 'connected-by-phone',
} as const;

function ParticipantRow({ avatar, name, type, startedAt, endedAt, duration }: ConferenceParticipantStatistics) {
  const { t } = conferenceInformationTranslations();
  const { formatDate, formatTime, formatDuration } = useDateTimeFormat();
  const formatMoment = (time: number) => `${formatDate(time)}, ${formatTime(time, { fullFormat: true })}`;
  // A participant without an end gets an empty cell there. The duration is tested by its type and
  // not its truth, so that 0 is still formatted.
  return (
    <Table.Row>
      <Table.BodyCell>
        <div className={styles.nameCell}>
          <AvatarContainer src={avatar.thumbnail.nameOnServer} size={AVATAR_SIZE.XS} />
          <span>{name}</span>
        </div>
      </Table.BodyCell>
      <Table.BodyCell>{t(CONNECTION_TYPES[type])}</Table.BodyCell>
      <Table.BodyCell>{formatMoment(startedAt)}</Table.BodyCell>
      <Table.BodyCell>{endedAt && formatMoment(endedAt)}</Table.BodyCell>
      <Table.BodyCell>{typeof duration === 'number' && formatDuration(duration)}</Table.BodyCell>
    </Table.Row>
  );
}

/** Who took part, how and for how long. The next page is asked for when the end comes into sight. */
export function ConferenceInformationTable({
  participants,
}: {
  participants: ReturnType<typeof useConferenceStatistics>['participants'];
}) {
  const { t } = conferenceInformationTranslations();
  // The ref sits on a row that exists while hasNextPage holds, so nothing is left to watch after
  // the last page.
  const fetchRowRef = useNextPageInView(participants);
  return (
    <Table>
      <Table.Header>
        <Table.Row>
          {COLUMNS.map((column) => (
            <Table.HeaderCell key={column}>{t(column)}</Table.HeaderCell>
          ))}
        </Table.Row>
      </Table.Header>
      <Table.Body>
        {participants.data?.map((participant) => (
          <ParticipantRow key={participant._id} {...participant} />
        ))}
        {participants.hasNextPage && (
          <Table.Row className={styles.fetchRow} ref={fetchRowRef}>
            <Table.BodyCell className={styles.fetchCell} colSpan={COLUMNS.length}>
              {participants.isFetchingNextPage ? <Icon.Loader /> : t('scroll-below-to-load-more')}
            </Table.BodyCell>
          </Table.Row>
        )}
      </Table.Body>
    </Table>
  );
}
