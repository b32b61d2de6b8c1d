import { WaitingToast } from '../../components/kit/toasts';
import { loginUserManager } from '../../connection/session';
import { createI18nModule } from '../../core/i18n';

const linkTexts = createI18nModule({ opening: { ru: 'Открытие приглашения', en: 'Opening the invitation' } });
const sign = new WaitingToast(() => linkTexts().t('opening'));
const awaited = new Set<PromiseLike<unknown>>();

/** Until the server has answered, nothing else on the page tells that an invitation link was taken. */
export function showLinkOpening(answer: PromiseLike<unknown>): void {
  const end = () => {
    stopFollowing();
    awaited.delete(answer);
    // A turn later: the next question about the link, or the next link, goes on with the same sign.
    setTimeout(() => awaited.size > 0 || sign.hide());
  };
  const stopFollowing = loginUserManager.onSessionEnd(end);
  awaited.add(answer);
  sign.show();
  answer.then(end, end);
}
