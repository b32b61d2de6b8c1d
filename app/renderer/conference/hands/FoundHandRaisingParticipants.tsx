/*
 * Shows the raised hands of a conference with a search field above them. The keyword is kept here
 * and goes to the hook, whose participants, cursor and loading flag come back and are handed on to
 * the list below.
 */
import { useState } from 'react';
import { SearchField } from '../../components/kit/inputs';
import { HandRaisingParticipants } from './HandRaisingParticipants';
import { handRaisingTranslations } from './handRaisingTranslations';
import styles from './hands.module.css';
import { showFailure } from './showFailure';
import { useParticipantsHandRaised } from './useParticipantsHandRaised';

interface Props {
  conferenceId: string;
  /** A moderated one, not a regular call. */
  isConference: boolean;
  userId: string;
  roomId: string;
}

/** Whose hand is up in the conference, with a search. It lives for one conference. */
export function FoundHandRaisingParticipants({ conferenceId, isConference, userId, roomId }: Props) {
  const { t } = handRaisingTranslations();
  // Undefined means that nothing is searched for. The field's text is trimmed first, so " an "
  // searches for "an" and two spaces count as no search.
  const [keyword, setKeyword] = useState<string>();
  const { participants, isLoading, cursor, currentUserInfo } = useParticipantsHandRaised({
    conferenceId,
    userId,
    roomId,
    keyword,
    onError: showFailure,
  });
  // A search without hits must keep its field, or the user could not change the keyword. Without a
  // keyword the field waits until loading is over and somebody is listed.
  const isSearchShown = keyword !== undefined || (!isLoading && participants.length > 0);
  return (
    <div className={styles.root}>
      {isSearchShown && (
        <div className={styles.input}>
          <SearchField
            loading={isLoading}
            placeholder={t('hand-raised-search-placeholder')}
            aria-label={t('hand-raised-search-placeholder')}
            onChange={(text) => setKeyword(text.trim() || undefined)}
          />
        </div>
      )}
      <HandRaisingParticipants
        participants={participants}
        cursor={cursor}
        isLoading={isLoading}
        isSearching={keyword !== undefined}
        currentUserInfo={currentUserInfo}
        conferenceId={conferenceId}
        roomId={roomId}
        isConference={isConference}
      />
    </div>
  );
}
