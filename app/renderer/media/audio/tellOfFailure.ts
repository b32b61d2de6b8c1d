import { tell } from '../../core/alerts';
import { mediaTexts } from '../mediaTexts';

const SHOWN_MS = 20_000;

/** The element's error is the same for a file that is gone and for a line that is cut. */
export function tellOfFailure(): void {
  const { t } = mediaTexts();
  const message = t(navigator.onLine ? 'clipMissing' : 'noConnection');
  void tell({ title: t('clipFailed'), message, isAlert: true, duration: SHOWN_MS });
}
