import { buildRecord, buildSettings } from '../../../shared/buildSettings';

/** One object for the whole page. The server's members change while the page runs: read them where they are used. */
export const config = {
  AppTitle: 'Nerlo-Cordo',
  TechSupportMail: buildSettings.techSupportMail,
  APIEndpoint: '/api/v2',
  AuthNerloOmbraEndpoint: '/uaa/oauth2/authorization/nerloombra',
  APIDocumentServiceEndpoint: '/api/document',
  APISystemServiceEndpoint: '/api/system',
  WebdavEndpoint: 'webdav/',
  socketUrl: '/melboenterprise',
  AESPassword: __AES_PASSWORD__,
  veskoUrl: buildSettings.veskoUrl,
  veskoApplicationId: buildSettings.veskoApplicationId,
  veskoSocketUrl: buildSettings.veskoSocketUrl,
  headerSearchDelay: 800,
  groupDescMaxLength: 220,
  profileDescMaxLength: 512,
  profileMoodMaxLength: 64,
  UPDATE_REFRESH_INTERVAL: 600_000,
  APIHost: buildSettings.defaultServerAddress,
  DesktopBasePrefix: '',
  get HostBasePrefix(): string {
    return this.DesktopBasePrefix;
  },
  minimumSupportedServerVersion: '1.7.4',
  REMOTE_CONTROL: { NAMESPACE: '/remote', PATH: '/socket.io.remote' },
  BROWSER_DOWNLOAD_PAGES: { chrome: 'https://www.google.com/chrome/', yandex: 'https://browser.yandex.ru/' },
  webRTCUrl: undefined as string | undefined,
};

export type PageConfig = typeof config;

export const buildInfo = buildRecord;

/** Paths of the REST interface that templates and the server check join by hand. */
export const ENDPOINT_CONFIG = Object.freeze({
  // The organisation check appends its own path straight to this one, hence the last slash.
  TEST: '/test/',
  FEATURE: '/system/feature',
  USER_AVATAR: '/avatar/user/',
  ROOM_AVATAR: '/avatar/room/',
});

export function withoutLastSlash(address: string): string {
  return address.replace(/\/+$/, '');
}

/** Points the configuration at a server. The address is joined as it comes. */
export function setServerAddress(serverAddress: string): void {
  config.APIEndpoint = `${serverAddress}/api/v2`;
  config.APIHost = serverAddress;
  config.socketUrl = `${serverAddress}/melboenterprise`;
  config.webRTCUrl = `${serverAddress}/signaling`;
}

declare module '../injector' {
  interface PageServices {
    config: PageConfig;
    'endpoint.config': typeof ENDPOINT_CONFIG;
    apihost: string;
    endpoint: string;
  }
}
