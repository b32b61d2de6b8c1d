/*
 * Guards the sign-out: true lets it go on, false means that the user would rather stay, and then
 * nothing is dropped.
 */
import { ask } from '../../core/alerts';
import { createI18nModule, localizationManager } from '../../core/i18n';
import { everythingUnsent } from './everythingUnsent';
import { keptFiles } from './keptFiles';
import { unsentMessages } from './unsentMessages';

/**
 * In Russian 21 takes the form for one, so the second text tests for exactly 1 and keeps its
 * plural for 21.
 */
const texts = createI18nModule({
  title: {
    ru: '{count, plural, one {# сообщение не отправлено} few {# сообщения не отправлены} other {# сообщений не отправлено}}',
    en: '{count, plural, one {# message has not been sent} other {# messages have not been sent}}',
  },
  message: {
    ru: '{count, plural, =1 {Если выйти сейчас, оно будет удалено.} other {Если выйти сейчас, они будут удалены.}}',
    en: '{count, plural, =1 {If you log out now, it will be deleted.} other {If you log out now, they will be deleted.}}',
  },
});

/** Before the user signs out: asks about what has not reached the server, and drops that when they agree. */
export async function mayLeaveUnsent(): Promise<boolean> {
  const count = (await everythingUnsent()).length;
  if (count === 0) return true;
  const { t } = texts();
  const isSure = await ask({
    title: t('title', { count }),
    message: t('message', { count }),
    answers: [{ title: localizationManager.get('logout'), isDanger: true }],
  });
  if (!isSure) return false;
  // Read afresh, since messages may have been confirmed or added while the question was open.
  const localIds = (await everythingUnsent()).flatMap(({ localID }) => localID ?? []);
  unsentMessages.drop(localIds);
  // The erasing is not awaited, but each id stops being awaited at once, so a pending write cannot
  // bring its file back.
  for (const localID of localIds) void keptFiles.remove(localID);
  return true;
}
