import { holdKeysFor } from '../../components/focus';
import { ask } from '../../core/alerts';
import { createI18nModule, localizationManager } from '../../core/i18n';
import { countUnsentOfAll, dropEverythingUnsent, everythingUnsent } from '../../message-actions';
import { waitingSends } from './waitingSends';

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

function warningOf(count: number): { title: string; message: string } {
  const { t } = texts();
  return { title: t('title', { count }), message: t('message', { count }) };
}

/** Before the user signs out: asks about what has not reached the server, and drops that when they agree. */
export async function mayLeaveUnsent(): Promise<boolean> {
  const count = (await holdKeysFor(everythingUnsent())).length + waitingSends.messageCount;
  if (count === 0) return true;
  const answers = [{ title: localizationManager.get('logout'), isDanger: true }];
  const isSure = await ask({ ...warningOf(count), answers });
  if (!isSure) return false;
  waitingSends.drop();
  await dropEverythingUnsent();
  return true;
}

/** For the host's own question, before it empties this machine's storage for everybody. Nothing waits: the empty text. */
export async function warnOfReset(): Promise<string> {
  const count = (await countUnsentOfAll()) + waitingSends.messageCount;
  const { title, message } = warningOf(count);
  return count > 0 ? `${title}. ${message}` : '';
}
