/*
 * Turns environment variables into the settings, record and keys that a build carries, and then
 * into the definitions that the bundler writes into each side. buildConstants does the gathering
 * and stops on bad input before anything is built; definesFor later picks what the host or a page
 * may have. A release must name its essential settings itself, while the other kinds fall back on
 * the local server and on values made for this checkout.
 */
import { execFileSync } from 'node:child_process';
import { randomUUID } from 'node:crypto';
import { VERSION_FORM } from '../../app/main/services/updates/release';
import type { BuildRecord, BuildSettings } from '../../app/shared/buildSettings';
import { parseServerAddress } from '../../app/shared/serverAddress';
import project from '../../package.json';
import { projectFolder } from '../paths';
import { LOCAL_SERVER_PORT } from '../setup/localPort.mjs';
import { missingReleaseSettings } from '../setup/releaseSettings.mjs';
import type { BuildKind } from './BuildKind';
import { type Keys, keysFor, madeOnce } from './keys';
import { updatePublicKey } from './updateKeys';

export interface BuildConstants {
  settings: BuildSettings;
  record: BuildRecord;
  /**
   * Kept apart from the settings because those go to both sides whole, whereas definesFor hands
   * out the keys one by one.
   */
  keys: Keys;
}

type Environment = Record<string, string | undefined>;

/**
 * The environment is a parameter so that tests can supply their own. A default applies only where
 * a variable is unset.
 */
export function buildConstants(kind: BuildKind, environment: Environment = process.env): BuildConstants {
  const isDev = kind === 'development';
  const missing = kind === 'release' ? missingReleaseSettings(environment) : [];
  // Reports everything that is missing at once, one sentence to a line, instead of stopping at the
  // first.
  if (missing.length > 0) throw new Error(missing.join('\n'));
  const version = environment.NERLO_VERSION ?? project.version;
  // Applies to the version of package.json too, when the variable does not override it.
  if (!VERSION_FORM.test(version)) throw new Error('NERLO_VERSION must be three numbers, such as 1.2.3.');
  return {
    keys: keysFor(environment),
    settings: {
      appId: environment.NERLO_APP_ID ?? 'example.nerlo.cordo',
      defaultServerAddress: defaultServerAddress(environment),
      techSupportMail: environment.NERLO_SUPPORT_MAIL ?? 'support@nerlo.example',
      mapPageUrl: environment.NERLO_MAP_PAGE_URL ?? 'https://maps.google.com/maps',
      maps: mapSettings(kind, environment),
      mediaHelpUrl:
        environment.NERLO_MEDIA_HELP_URL ??
        (kind === 'release' ? '' : 'https://support.nerlo.example/ru/camera-and-microphone'),
      permissionHelpUrls: permissionHelpUrls(environment),
      applicationToken:
        environment.NERLO_APPLICATION_TOKEN ??
        (kind === 'release' ? undefined : madeOnce('application-token.json', randomUUID)),
      veskoUrl: environment.VESKO_URL ?? 'https://vesko.nerlo.example',
      veskoApplicationId: environment.VESKO_APPLICATION_ID ?? '00000000-0000-4000-8000-000000000000',
      veskoSocketUrl: environment.VESKO_SOCKET_URL,
      pageAnswerLimitMs: Number(environment.NERLO_PAGE_ANSWER_LIMIT_MS ?? 10_000),
      updatePublicKey: updatePublicKey(kind, environment),
    },
    record: {
      version,
      gitHash: isDev ? askGit('--short') : '',
      getGitBranchName: isDev ? askGit('--abbrev-ref') : '',
      createBuild: Date.now(),
      isDev,
    },
  };
}

/** As the sign-in page would store it: an invitation to the same server must not pass for one to another. */
function defaultServerAddress(environment: Environment): string {
  const given = environment.NERLO_DEFAULT_SERVER_ADDRESS ?? `http://127.0.0.1:${LOCAL_SERVER_PORT}`;
  const address = parseServerAddress(given);
  // An address without its scheme, such as 'chat.example.org:8443', ends here.
  if (!address) throw new Error('NERLO_DEFAULT_SERVER_ADDRESS must be a web address, such as https://im.example.');
  return address;
}

export function updateFeedAddress(environment: Environment): string {
  // Shares the local port with defaultServerAddress, but a given address is returned as written,
  // without parsing.
  return environment.NERLO_UPDATE_URL ?? `http://127.0.0.1:${LOCAL_SERVER_PORT}/updates/`;
}

/** Each side gets only the key that it needs: any local program can read the pages' files. */
export function definesFor(side: 'host' | 'page', { settings, record, keys }: BuildConstants): Record<string, string> {
  // The bundler pastes these values in as source text, so a string needs the quotes that JSON
  // gives it. Settings that are undefined drop out of the JSON, and the bundle sees them as
  // absent.
  return {
    __BUILD_SETTINGS__: JSON.stringify(settings),
    __BUILD_RECORD__: JSON.stringify(record),
    ...(side === 'host'
      ? { __DEFAULT_ENCRYPTION_KEY__: JSON.stringify(keys.DEFAULT_ENCRYPTION_KEY) }
      : { __AES_PASSWORD__: JSON.stringify(keys.AESPassword) }),
  };
}

/** A release has only the services that its deployment names; other builds use the local server's invented town. */
function mapSettings(kind: BuildKind, environment: Environment): BuildSettings['maps'] {
  // In a release this is undefined, so a service that the deployment does not name stays unset. In
  // other builds an unset url becomes '/maps'; the access token has no fallback in either.
  const local = kind === 'release' ? undefined : '/maps';
  return {
    url: environment.NERLO_MAP_URL ?? local,
    accessToken: environment.NERLO_MAP_TOKEN,
    geocodingUrl: environment.NERLO_GEOCODING_URL ?? local,
    ipPositionUrl: environment.NERLO_IP_POSITION_URL ?? local,
  };
}

/** No defaults: the systems' makers move their pages, so a deployment names the ones that it has checked. */
function permissionHelpUrls(environment: Environment): BuildSettings['permissionHelpUrls'] {
  return {
    win32: {
      microphone: environment.NERLO_WINDOWS_MICROPHONE_HELP_URL,
      camera: environment.NERLO_WINDOWS_CAMERA_HELP_URL,
    },
    darwin: {
      microphone: environment.NERLO_MAC_MICROPHONE_HELP_URL,
      camera: environment.NERLO_MAC_CAMERA_HELP_URL,
      screen: environment.NERLO_MAC_SCREEN_HELP_URL,
    },
  };
}

/**
 * Called with '--short' for the abbreviated commit hash and with '--abbrev-ref' for the branch
 * name. buildConstants asks for them in development only.
 */
function askGit(form: string): string {
  try {
    // Piping the output also keeps git's own complaints off the terminal when the command fails.
    return execFileSync('git', ['rev-parse', form, 'HEAD'], { cwd: projectFolder, stdio: 'pipe' }).toString().trim();
  } catch {
    // Without git, or outside a repository, the build goes on with an empty value, since the
    // record only describes it.
    return '';
  }
}
