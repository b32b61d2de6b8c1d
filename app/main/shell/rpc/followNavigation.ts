import type { Contents, Off } from '../../../runtime/api';

/** Reports now, and whenever the page's address, history or loading may have changed. */
export function followNavigation(page: Contents, report: () => void): Off {
  const reportWhileAlive = () => {
    if (!page.isDestroyed) report();
  };
  reportWhileAlive();
  const listeners = (['navigated', 'loading', 'loaded', 'failed'] as const).map((event) =>
    page.on(event, reportWhileAlive),
  );
  return () => {
    for (const off of listeners) off();
  };
}
