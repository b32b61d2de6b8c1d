import { uniqueId } from 'underscore';
import { alertModalTranslations, ask, type Ending, tell, untilEvent } from '../../core/alerts';
import { createEvents } from '../../core/bus';
import { pageReload } from '../../core/connectivity';
import { createI18nModule, localizationManager } from '../../core/i18n';
import { loginUserManager } from '../session';

interface Form<Outcome> {
  /** In the document for as long as the form is open. */
  el: Element;
  /** What it is about, for whoever is busy with something else by now. */
  title?: string;
  /** A rejection, or an outcome that is false or nothing, is a refusal. */
  send: () => PromiseLike<Outcome>;
  /** With this there is nothing left to send. */
  until?: Ending[];
}

const texts = createI18nModule(alertModalTranslations);
const attempts = createEvents();

/** For a form that is still open. The next attempt takes it back: that may well succeed. */
export function tellRefusal(): void {
  const [title, message, cancelBtn] = ['API-error', 'edit-user-profile-saving-error', 'close'].map((key) =>
    localizationManager.get(key),
  );
  void tell({ title, message, cancelBtn, until: [untilEvent(attempts, 'begin')] });
}

/**
 * Sends what was entered in a form. The open form still holds it after a refusal, and tells of that itself. Once it was
 * closed nothing else holds it, and the user is asked whether to send it again.
 */
export async function sendForm<Outcome>({ el, title, send, until = [] }: Form<Outcome>): Promise<Outcome | undefined> {
  attempts.trigger('begin');
  const isSameSession = loginUserManager.watchSession();
  const letPageReload = pageReload.hold();
  let isMoot = false;
  const stops = until.map((follow) =>
    follow(() => {
      isMoot = true;
    }),
  );
  const attempt = async () => {
    try {
      return await send();
    } catch {
      return undefined;
    }
  };
  const mayAsk = () => !isMoot && !el.isConnected && isSameSession();
  const maySendAgain = async () => {
    const answer = await ask({
      title,
      message: texts().t('alert-refused'),
      answers: [{ title: texts().t('alert-retry') }],
      cancelBtn: localizationManager.get('close'),
      hasInput: () => true,
      // Another question would take its place, and what was entered along.
      topic: uniqueId('refused-form'),
      until,
    });
    return answer === true && isSameSession();
  };
  try {
    let outcome = await attempt();
    while (!outcome && mayAsk() && (await maySendAgain())) outcome = await attempt();
    return outcome;
  } finally {
    for (const stop of stops) stop();
    letPageReload();
  }
}
