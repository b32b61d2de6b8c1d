import type { Events, Off } from './basics';
import type { Contents } from './contents';

export type FolderKind = 'app' | 'appData' | 'userData' | 'logs' | 'downloads';

export interface PageConsoleLine {
  level: 'debug' | 'info' | 'warn' | 'error';
  text: string;
  from: Contents;
}

export interface Certificate {
  /** "sha256/" and the Base64 text of the hash. */
  fingerprint: string;
  subjectName: string;
  issuerName: string;
  /** Seconds since 1970. */
  validExpiry: number;
}

export interface CertificateError {
  url: string;
  error: string;
  certificate: Certificate;
  /** Absent for a request of the host itself. */
  from?: Contents;
}

export interface OtherComputer {
  name: string;
  /** It has not stirred for a while: it may have crashed, be switched off or asleep. */
  isSilent: boolean;
}

export type ApplicationEvents = {
  secondStart: [args: string[]];
  beforeQuit: [];
  /** The last moment for synchronous work: every window is closed and the process is about to end. */
  willExit: [];
  allWindowsClosed: [];
  /** The dock icon was clicked (macOS). */
  activate: [];
  /** The system is shutting down. */
  shutdown: [];
  /** What the pages store may be lost with the engine's end. Told again only after there was ample room. */
  diskFull: [];
  /** The application ends with its engine, unless its listener asks for a relaunch. */
  engineLost: [];
  /** No outside page can show, for this reason: one sentence for the user. */
  outsidePagesFailed: [reason: string];
  /** The user has gone on at another computer while this one was silent. The application ends at once, as above. */
  folderLost: [];
  pageConsole: [PageConsoleLine];
  /** A crashed page, a lost engine, a missing part of the desktop: one sentence for the log. */
  trouble: [sentence: string];
};

export interface Application extends Events<ApplicationEvents> {
  readonly platform: string;
  readonly arch: string;
  /** The command line behind the program's name. */
  readonly args: readonly string[];
  readonly execPath: string;
  /** The program that starts an installed application; a checkout has none. */
  launcher: string | undefined;
  /** Whether there is a launcher. */
  readonly isPackaged: boolean;
  /** The screen of another session in which the user has the running instance, once `takeSingleInstance` has met it. */
  readonly otherScreen: string | undefined;
  /** Whoever has the user-data folder, once `takeSingleInstance` has met them: a home on the network serves several. */
  readonly otherComputer: OtherComputer | undefined;
  /** Names the application towards the desktop: window class, notifications, log-in entry. */
  name: string;

  /** "logs" lies inside "userData". No folder is created by asking for it. */
  folder(kind: FolderKind): string;
  /** Only before `takeSingleInstance` and `start`; between the two, once another computer has that folder. */
  setUserDataFolder(path: string): void;
  /** The address of one of the application's own pages, such as "index.html". */
  pageUrl(page: string): string;

  /** False when another instance runs on this user-data folder; one on this computer has then been told `secondStart`. */
  takeSingleInstance(): Promise<boolean>;
  /** Lets the next start have the folder, unless the silent computer has stirred since. */
  forgetOtherComputer(): void;
  /** Starts the page engine. Fails with a `RuntimeStartError`, whose message is one sentence for the user. */
  start(): Promise<void>;
  /** Settles once `start` has succeeded. */
  whenReady(): Promise<void>;
  /** Raises `beforeQuit`, asks every window to close and ends the process, unless a window refuses. */
  quit(): Promise<void>;
  /** Has the application start again once this process has quit, with the same `args` unless given. */
  relaunchAfterQuit(args?: readonly string[]): void;
  /**
   * Has the system install a package between quit and relaunch. The relaunch comes also if that fails; the reason then lies
   * beside the package, under its name and ".refused".
   */
  installBeforeRelaunch(packageFile: string): void;
  /** The text on the dock icon (macOS); the empty text removes it. */
  setDockBadge(text: string): void;

  /** Without a judge, every certificate that the system does not trust is refused. */
  judgeCertificates(judge: (error: CertificateError) => Promise<boolean>): Off;
  /** Opens a web, FTP, mail or phone address with the system's program for it; fails for any other scheme. */
  openAddress(url: string): Promise<void>;
  /** Opens a file or folder with the system's program for it. */
  openPath(path: string): Promise<void>;
  readonly logInStart: {
    isEnabled(): Promise<boolean>;
    set(isOn: boolean, args?: string[]): Promise<void>;
  };
}

export class RuntimeStartError extends Error {
  override name = 'RuntimeStartError';
}
