import { WaitingToast } from '../../components/kit/toasts';
import { loginUserManager } from '../../connection/session';
import { createI18nModule } from '../../core/i18n';

const linkTexts = createI18nModule({ opening: { ru: 'Открытие приглашения', en: 'Opening the invitation' } });

/** Until the server has answered, nothing else on the page tells that an invitation link was taken. */
export function showLinkOpening(answer: PromiseLike<unknown>): void {
  const sign = new WaitingToast(() => linkTexts().t('opening'));
  const hide = () => {
    stopFollowing();
    sign.hide();
  };
  const stopFollowing = loginUserManager.onSessionEnd(hide);
  sign.show();
  answer.then(hide, hide);
}
