import type { AppWindow, DesktopRuntime } from '../../../runtime/api';
import { IpcDeeplinkEvent } from '../../../shared/channels';
import type { Logger } from '../../../shared/logging';
import { DeeplinkEvent, protocol } from '../../../shared/records';
import { parseServerAddress } from '../../../shared/serverAddress';
import { sendToPage } from '../../shell/channels';
import { type HostServices, inject, injectable, lazyInject, TYPES } from '../../shell/container';
import type { PersistentStorageService } from '../../shell/settings/PersistentStorageService';
import { isWebAddress } from '../../shell/windows/openInBrowser';
import { OpenedLinks } from './OpenedLinks';

const DEEP_LINK = new RegExp(String.raw`${protocol}://([^?/]+)/?(\?.*)`);
const JOIN_PARAMETERS = /\?url=([^\s#]+)#join\/(\w+)/;
/** Any web page can open a link, and a crafted one costs the patterns time by the square of its length. */
const MAX_LINK_LENGTH = 32_768;
const SHOWN_OF_OVERLONG_LINK = 200;

/** Turns a link of our own scheme into a request to the messenger page. A link that fails is an alert there. */
@injectable()
export class DeepLinkControllerService {
  @lazyInject(TYPES.SuperAppService) private readonly services!: HostServices['SuperAppService'];
  private readonly openedLinks: OpenedLinks;

  constructor(
    @inject(TYPES.Logger) private readonly logger: Logger,
    @inject(TYPES.PersistentStorage) private readonly settings: PersistentStorageService,
    @inject(TYPES.Runtime) private readonly runtime: DesktopRuntime,
  ) {
    this.openedLinks = new OpenedLinks(runtime.app);
  }

  /** Once, when the page can take links. */
  initializeHandler(window: AppWindow): void {
    const lastArgument = this.runtime.app.args.at(-1) ?? '';
    if (this.testDeepLinkRegExp(lastArgument)) this.handleDeepLink(window, lastArgument);
    this.openedLinks.onRequest((link) => this.handleDeepLink(window, link));
  }

  handleDeepLink(window: AppWindow, link: string): void {
    // Whatever the page answers, a chat, a question or an alert, would lie under an embedded service.
    this.services.returnToMessenger();
    try {
      const { event, data } = this.matchDeepLinkEventAndData(link);
      this.logger.debug(`Handling deeplink with event: ${event}`);
      if (event === DeeplinkEvent.joinByLink) this.handleJoinByLink(window, this.matchJoinByLinkData(data));
      else this.handleRedirect(window, this.matchRedirectData(data));
    } catch (error) {
      this.logger.error(String(error));
      sendToPage(window.contents, IpcDeeplinkEvent.deepLinkError);
    }
  }

  testDeepLinkRegExp(text: string): boolean {
    return DEEP_LINK.test(text);
  }

  matchDeepLinkEventAndData(link: string): { event: DeeplinkEvent; data: string } {
    this.logger.debug('Matching the event and data of a deeplink');
    if (link.length > MAX_LINK_LENGTH) throw new Error(`Incorrect deeplink: ${link.slice(0, SHOWN_OF_OVERLONG_LINK)}`);
    const [, action, data] = DEEP_LINK.exec(link) ?? [];
    if (!data) throw new Error(`Incorrect deeplink: ${link}`);
    const event = Object.values(DeeplinkEvent).find((known) => known === action);
    if (!event) throw new Error(`Unsupported deeplink event: ${action}`);
    return { event, data };
  }

  matchJoinByLinkData(data: string): { server: string; token: string } {
    this.logger.debug('Matching the data of a join by link');
    const [, address = '', token] = JOIN_PARAMETERS.exec(data) ?? [];
    // Any other scheme has the origin "null", which is no server.
    if (!token || !isWebAddress(address)) {
      throw new Error(`Failed while trying to match link with event: ${DeeplinkEvent.joinByLink} with data: ${data}`);
    }
    return { server: this.serverOf(address), token };
  }

  /** Where the server's own path ends and that of its page begins, only the addresses that we know can tell. */
  private serverOf(address: string): string {
    const known = this.settings.getMultiple(['APP_SERVER_ADDRESS', 'APP_DEFAULT_SERVER_ADDRESS']);
    const isBeneath = (server: string) => `${parseServerAddress(address)}/`.startsWith(`${server}/`);
    return Object.values(known).find(isBeneath) ?? new URL(address).origin;
  }

  matchRedirectData(data: string): { data: string } {
    return { data };
  }

  handleJoinByLink(window: AppWindow, invitation: { server: string; token: string }): void {
    this.logger.debug(`Handling join by link on server ${invitation.server}`);
    sendToPage(window.contents, IpcDeeplinkEvent.joinByLink, invitation);
  }

  handleRedirect(window: AppWindow, result: { data: string }): void {
    this.logger.debug('Handling redirect');
    sendToPage(window.contents, IpcDeeplinkEvent.redirect, result);
  }
}
