import type { Contents, NavigationKind } from '../../../runtime/api';
import { Bridge } from '../../../shared/channels';
import { hasOwnScheme } from '../../../shared/records';
import { DEFAULT_SERVICE } from '../../../shared/stores/superAppState';
import { container, TYPES } from '../../shell/container';
import { fileOfLink, type LinkedFile } from '../../shell/entry/fileOfLink';
import { isWebAddress, openInBrowser } from '../../shell/windows/openInBrowser';

const DOCUMENT_PAGE = 'doc.html';
const DOCUMENT_FRAGMENT = /^#\d+$/;
/** The diagram editor uses fragments of digits for its own pages. */
const DIAGRAM_EDITOR = 'Pintel';

export class SuperAppNavigationError extends Error {
  override name = 'SuperAppNavigationError';

  constructor(cause: unknown) {
    super(cause instanceof Error ? cause.message : String(cause), { cause });
  }
}

const originOf = (url: string) => new URL(url).origin;
const withoutFragment = (url: string) => url.replace(/#.*/, '');
const isMessenger = (page: Contents) => page.bridge === Bridge.Main;
const mainWindow = () => container.get(TYPES.ApplicationStateService).getMainWindow();

/**
 * The page never leaves its document or opens a window by itself. Its route has to answer at once, so it cancels
 * first and finds the address its place afterwards. A redirect only follows a load that was allowed, and passes.
 */
export function routeNavigations(page: Contents, allowedUrls: string[]): void {
  page.routeNavigation((url, kind) => {
    if (kind === 'redirect' || isMessengerReload(page, url, kind)) return 'allow';
    if (isOwnForm(page, url, kind, allowedUrls)) return 'allow';
    const file = isMessenger(page) ? serverFileOf(page, url) : undefined;
    if (file) void container.get(TYPES.DownloadService).downloadSingle(file);
    else if (hasOwnScheme(url)) container.get(TYPES.DeeplinkController).handleDeepLink(mainWindow(), url);
    else if (!isWebAddress(url)) openInBrowser(url);
    else routeWebAddress(page, url, allowedUrls).catch((error) => fallBack(url, error));
    return 'cancel';
  });
}

function isMessengerReload(page: Contents, url: string, kind: NavigationKind): boolean {
  return isMessenger(page) && kind === 'navigate' && withoutFragment(url) === withoutFragment(page.navigation.url);
}

/**
 * Nobody else could load the answer: the address alone does not hold what the user filled in. A sign-in at another
 * server, which a redirect has led to, sends its result back to the module in a form, too.
 */
function isOwnForm(page: Contents, url: string, kind: NavigationKind, allowedUrls: string[]): boolean {
  if (kind !== 'submit' || isMessenger(page)) return false;
  return [page.navigation.url, ...allowedUrls].filter(isWebAddress).map(originOf).includes(originOf(url));
}

/** Only from the user's own server, directly or through the page's origin: anybody can write the marker into a link. */
function serverFileOf(page: Contents, url: string): LinkedFile | undefined {
  const own = [container.get(TYPES.PersistentStorage).get('APP_SERVER_ADDRESS'), page.navigation.url];
  const isOwn = isWebAddress(url) && own.filter(isWebAddress).map(originOf).includes(originOf(url));
  return isOwn ? fileOfLink(url) : undefined;
}

async function routeWebAddress(page: Contents, url: string, allowedUrls: string[]): Promise<void> {
  const services = container.get(TYPES.SuperAppService);
  const pageStores = container.get(TYPES.SuperAppStoreProxyMediator);
  const { origin, pathname, hash } = new URL(url);
  const { ModuleUrls } = (await services.documentSettings).ModuleSettings;
  const module = ModuleUrls.find(({ Url }) => originOf(Url) === origin);
  if (!module) {
    if (!allowedUrls.map(originOf).includes(origin)) return openInBrowser(url);
    // The page shows its own failure, so the browser need not open as well.
    return page.load(url).catch((error) => container.get(TYPES.Logger).error(`Failed to load ${url}: ${error}`));
  }

  const activeService = await pageStores.superAppStore.activeService;
  const isDocument =
    pathname.split('/').includes(DOCUMENT_PAGE) ||
    (DOCUMENT_FRAGMENT.test(hash) && activeService.name !== DIAGRAM_EDITOR);
  if (isDocument) await services.createWindowWithAttachedSuperAppLikeNavigationHandlers(url, [module.Url]);
  else if (module.Name === DEFAULT_SERVICE.name) openInBrowser(url);
  else await pageStores.handleSetActiveService({ name: module.Name, url });
}

function fallBack(url: string, cause: unknown): void {
  const error = new SuperAppNavigationError(cause);
  container.get(TYPES.Logger).error(`Failed while trying to handle url: ${error}\n${error.stack}`);
  // This never opens an address of the application itself, such as the main window's.
  openInBrowser(url);
}
