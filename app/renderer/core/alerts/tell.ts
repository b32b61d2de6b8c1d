import { createI18nModule, localizationManager } from '../i18n';
import { alertModalTranslations } from './alertModalTranslations';
import type { DialogOptions } from './DialogOptions';
import type { Ending } from './Ending';
import { openDialog } from './openDialog';

type Own = 'submits' | 'cancel' | 'beforeSubmit' | 'isCloseAfterSubmit' | 'opened' | 'closed';

interface Notice extends Omit<DialogOptions, Own> {
  /** It closes by itself as soon as one of these has gone. */
  until?: Ending[];
}

/**
 * Tells the user something, and resolves to whether they have closed it, or it has had its time. Two texts are keys of
 * the dictionary; without any, it says that something has failed and another try may help.
 */
export function tell(titleKey: string, messageKey?: string): Promise<boolean>;
export function tell(notice?: Notice): Promise<boolean>;
export function tell(notice: Notice | string = failure(), messageKey?: string): Promise<boolean> {
  const { until = [], ...look } = typeof notice === 'string' ? textsOf(notice, messageKey) : notice;
  return new Promise((resolve) => {
    openDialog({ ...look, cancel: () => resolve(true), closed: () => resolve(false) }, until);
  });
}

const failureTexts = createI18nModule(alertModalTranslations);

function failure(): Notice {
  const { t } = failureTexts();
  return { title: t('alert-title'), message: t('alert-description'), cancelBtn: t('alert-close-text') };
}

function textsOf(titleKey: string, messageKey?: string): Notice {
  return {
    title: localizationManager.get(titleKey),
    ...(messageKey && { message: localizationManager.get(messageKey) }),
    cancelBtn: localizationManager.get('close'),
  };
}
