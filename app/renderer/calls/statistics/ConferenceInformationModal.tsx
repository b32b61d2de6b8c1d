/*
 * Frames the statistics of one conference in a modal. useConferenceStatistics loads the
 * participants, then the figures, and names a failure, whose message takes the place of both
 * parts. Until the figures come, the upper part gets undefined and a skeleton holds the place of
 * the table, even if the participants are already there.
 */
import { BUTTON_TYPES, Button, Empty } from '../../components/kit/basics';
import { Modal } from '../../components/kit/frames';
import { Icon } from '../../components/kit/icons';
import { Table } from '../../components/kit/lists';
import styles from './ConferenceInformation.module.css';
import { ConferenceInformationData } from './ConferenceInformationData';
import { ConferenceInformationTable } from './ConferenceInformationTable';
import { conferenceInformationTranslations } from './conferenceInformationTranslations';
import { useConferenceStatistics, useConferenceStatisticsSocketEvents } from './useConferenceStatistics';

interface Props {
  roomId: string;
  conferenceId: string;
  onClose(): void;
}

/** What is known of an ended conference. Both parts keep their placeholders until both have come. */
export function ConferenceInformationModal({ roomId, conferenceId, onClose }: Props) {
  const { t } = conferenceInformationTranslations();
  // The failure is itself a translation key, so it goes straight to t.
  const { participants, statistics, failure } = useConferenceStatistics(conferenceId);
  // Listens by room, while the data is read by conference: a change of who may read resets the
  // queries, and the open modal shows the new answer.
  useConferenceStatisticsSocketEvents(roomId);
  // isOpen is constant, so closing is left to the owner, who learns of it through onClose.
  return (
    <Modal isOpen onClose={onClose} className={styles.modal}>
      <Modal.Header>{t('conference-information')}</Modal.Header>
      <Modal.Body noOverflow className={styles.body}>
        {failure ? (
          <Empty className={styles.failure} icon={<Icon.Empty />} description={t(failure)} role="status" />
        ) : (
          <>
            <ConferenceInformationData conference={statistics.data} />
            <div className={styles.tableWrapper}>
              {statistics.data ? (
                <ConferenceInformationTable participants={participants} />
              ) : (
                <Table.Skeleton rows={6} columns={5} />
              )}
            </div>
          </>
        )}
      </Modal.Body>
      <Modal.Footer>
        <Button btnType={BUTTON_TYPES.SECONDARY} onClick={onClose}>
          {t('close-conference-information-modal')}
        </Button>
      </Modal.Footer>
    </Modal>
  );
}
