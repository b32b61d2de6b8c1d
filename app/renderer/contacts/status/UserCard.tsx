/*
 * Reads one user by id and draws the record as a `PersonRow`, with a placeholder until there is
 * one. The props other than `onSelect` go to `useUserDetail` as the question.
 */
import { useDelayedAppearance } from '../../components/kit/resources';
import type { QueryReports } from '../../connection/query';
import { loginUserManager } from '../../connection/session';
import { createI18nModule } from '../../core/i18n';
import { useUserDetail } from '../../records/users';
import { PersonPlaceholder, PersonRow } from './PersonRow';

const cardTexts = createI18nModule({ me: { ru: 'Я', en: 'Me' } });

interface UserCardProps extends QueryReports {
  _id: string;
  onSelect?(userId: string): void;
}

/** One user, read by id. */
export function UserCard({ onSelect, ...question }: UserCardProps) {
  const { t } = cardTexts();
  const { userDetail: user, isLoading, isError } = useUserDetail(question);
  const isSlow = useDelayedAppearance(isLoading);
  // An error ends here too, even if a record is at hand, so the lines below can rely on `user`.
  if (!user || isError || isSlow) return <PersonPlaceholder />;

  const title = user._id === loginUserManager.getUserId() ? `(${t('me')}) ${user.name}` : user.name;
  return <PersonRow person={user} title={title} onClick={() => onSelect?.(user._id)} />;
}
