/*
 * Starts the test host and answers it as the messenger page of a suite would, from one shared
 * strip object. Requests for settings get its modules, and store requests get its active service.
 * A choice made by the test and one set by the host take the same path: the strip changes first,
 * then the host is told.
 */
import type { MemoryView } from '../../runtime/memory';
import type { StoreRequest } from '../../shared/records';
import { type ActiveService, DEFAULT_SERVICE } from '../../shared/stores/superAppState';
import { TYPES } from '../shell/container';
import { type HostOptions, settle, startHost } from './startHost';
import { suiteSettings } from './suiteSettings';

export const MODULES = {
  Cordo: 'https://cordo.example/',
  Ombra: 'https://ombra.example/files',
  Pintel: 'https://pintel.example/',
};

/** The host with a page that plays the strip of services: it knows the suite's modules and holds the choice. */
export async function startWithSuite(options?: HostOptions) {
  const host = await startHost(options);
  const strip = { activeService: DEFAULT_SERVICE, modules: { ...MODULES } as Record<string, string> };
  const caller = host.container.get(TYPES.DocumentSettingsCaller);
  // Reads the modules at each request, so a test can change strip.modules and have the next answer
  // show it.
  caller.onRequest(() => caller.submit(suiteSettings(strip.modules)));

  function setActiveService(activeService: ActiveService): void {
    strip.activeService = activeService;
    host.page.send('STORE_STATE_CHANGED', { storeName: 'superAppStore', state: { activeService } });
  }
  // For a "set", the changed state goes out before the response. Other types only read, and
  // requestId ties each response to its request.
  host.page.on('STORE_PROXY_REQUEST', (request) => {
    const { type, args, requestId } = request as StoreRequest;
    if (type === 'set') setActiveService(args?.[0] as ActiveService);
    host.page.send('STORE_PROXY_RESPONSE', { requestId, result: strip.activeService });
  });

  const describe = ({ contents }: Pick<MemoryView, 'contents'>) =>
    contents.bridge ? 'loader' : contents.navigation.url;
  return {
    host,
    strip,
    choose(name: string, url = ''): Promise<void> {
      setActiveService({ name, url });
      return settle();
    },
    /** What lies over the messenger, lowest first. */
    shown: () => (host.main.views as MemoryView[]).map(describe),
    livingViews: () => host.runtime.views.filter(({ contents }) => !contents.isDestroyed),
  };
}
