/*
 * Chooses what the list of raised hands looks like: placeholders, an empty state, or the rows
 * followed by the cursor. One menu function is made here from the circumstances and shared by the
 * rows.
 */
import type { ReactNode } from 'react';
import type { RaisedHand } from '../../calls';
import { Empty } from '../../components/kit/basics';
import { Icon } from '../../components/kit/icons';
import { Skeleton } from '../../components/kit/lists';
import { useDelayedAppearance } from '../../components/kit/resources';
import { HandRaisingParticipant } from './HandRaisingParticipant';
import { handRaisingTranslations } from './handRaisingTranslations';
import styles from './hands.module.css';
import { type MenuCircumstances, useParticipantContextMenu } from './menu/useParticipantContextMenu';

interface Props extends MenuCircumstances {
  participants: RaisedHand[];
  cursor?: ReactNode;
  isLoading?: boolean;
  isSearching?: boolean;
}

/** A search without hits is an empty list, not an empty state. */
export function HandRaisingParticipants({ participants, cursor, isLoading, isSearching, ...circumstances }: Props) {
  const { t } = handRaisingTranslations();
  const isSlow = useDelayedAppearance(Boolean(isLoading));
  const getMenu = useParticipantContextMenu(circumstances);
  // Placeholders take the place of the whole list, rows included, but only once the delayed flag
  // is set. A short load falls through to the list below and does not flicker.
  if (isSlow) {
    return (
      <Skeleton.RepeateContainer className={styles.participants}>
        <HandRaisingParticipant.Skeleton />
      </Skeleton.RepeateContainer>
    );
  }
  // While loading, an empty list does not yet prove that no hand is up, so this waits for the end
  // of the reading.
  if (!isLoading && !isSearching && participants.length === 0) {
    return <Empty icon={<Icon.Hand />} description={t('no-raised-hands')} />;
  }
  return (
    <div className={styles.participants}>
      <ul>
        {participants.map((participant) => (
          <li key={participant._id}>
            <HandRaisingParticipant
              attributes={participant}
              isMe={participant._id === circumstances.currentUserInfo.userId}
              getMenu={getMenu}
            />
          </li>
        ))}
      </ul>
      {cursor}
    </div>
  );
}
