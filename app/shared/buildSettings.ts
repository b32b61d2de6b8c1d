import type { MediaKind } from './records/calls';

/** What a deployment decides. The build writes each value into the bundles that read it. */
export interface BuildSettings {
  appId: string;
  defaultServerAddress: string;
  techSupportMail: string;
  /** The web page on which a shared place opens. */
  mapPageUrl: string;
  maps: MapSettings;
  /** The maker's article on the camera and microphone permissions. */
  mediaHelpUrl: string;
  /** The system's own help pages, by platform and device. */
  permissionHelpUrls: Record<string, Partial<Record<MediaKind, string>>>;
  /** The server gives previews of links only to those who show it. */
  applicationToken?: string;
  veskoUrl: string;
  veskoApplicationId: string;
  veskoSocketUrl?: string;
  /** How long the host waits for a page to answer one of its requests. */
  pageAnswerLimitMs: number;
  /** Only a feed that is signed with its private half counts. */
  updatePublicKey: string;
}

/** A service without an address is never asked. */
interface MapSettings {
  /** Tiles and the pictures of places. */
  url?: string;
  accessToken?: string;
  geocodingUrl?: string;
  ipPositionUrl?: string;
}

export interface BuildRecord {
  version: string;
  gitHash: string;
  getGitBranchName: string;
  createBuild: number;
  isDev: boolean;
}

declare global {
  const __BUILD_SETTINGS__: BuildSettings;
  const __BUILD_RECORD__: BuildRecord;
  /** Written into the pages only. Read it in one place, so that it stands in one bundle. */
  const __AES_PASSWORD__: string;
  /** Written into the host only. */
  const __DEFAULT_ENCRYPTION_KEY__: string;
}

export const buildSettings: Readonly<BuildSettings> = __BUILD_SETTINGS__;
export const buildRecord: Readonly<BuildRecord> = __BUILD_RECORD__;
