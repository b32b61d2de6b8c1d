import { X509Certificate } from 'node:crypto';
import { deferred, withinTime } from '../../common/promises';
import type { Link } from './Pipe';

const STEP_LIMIT_MS = 30_000;

/**
 * Visits a server in a page that nobody sees. The browser's warning page is the one place that names the certificate
 * that the browser itself was shown, and its "proceed" admits exactly that certificate for that host and no other.
 * Answers whether the browser now accepts the server. Nothing that the server sends is ever shown or run.
 */
export async function passWarningPage(
  page: Link,
  origin: string,
  accepts: (certificate: X509Certificate) => Promise<boolean>,
): Promise<boolean> {
  const shown = deferred();
  const proceeded = deferred();
  let isProceeding = false;
  let wasAnswered = false;
  page.on('Page.domContentEventFired', () => shown.resolve());
  page.on('Fetch.requestPaused', ({ requestId, responseStatusCode }) => {
    wasAnswered ||= responseStatusCode !== undefined;
    if (wasAnswered || isProceeding) page.tell('Fetch.failRequest', { requestId, errorReason: 'Aborted' });
    else page.tell('Fetch.continueRequest', { requestId });
    // The browser loads the address again once it has noted the decision.
    if (isProceeding) proceeded.resolve();
  });
  const inTime = <Value>(step: Promise<Value>) => withinTime(step, STEP_LIMIT_MS, 'The warning page does not answer');

  await Promise.all([
    page.send('Page.enable', {}),
    page.send('Network.enable', {}),
    page.send('Network.setCacheDisabled', { cacheDisabled: true }),
    page.send('Network.setBypassServiceWorker', { bypass: true }),
    page.send('Fetch.enable', { patterns: [{ requestStage: 'Request' }, { requestStage: 'Response' }] }),
  ]);
  const { errorText } = await inTime(page.send('Page.navigate', { url: origin }));
  if (!errorText?.includes('CERT')) return wasAnswered;

  await inTime(shown.promise);
  const { result } = await page.send('Runtime.evaluate', { expression: 'loadTimeDataRaw.pem' });
  if (!(await accepts(new X509Certificate(result.value)))) return false;
  isProceeding = true;
  page.tell('Runtime.evaluate', { expression: 'certificateErrorPageController.proceed()' });
  await inTime(proceeded.promise);
  return true;
}
