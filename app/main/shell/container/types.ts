/*
 * Lists the identifiers under which the host's services and values are known to the container.
 * Each joins a name that exists at run time with a type that exists only for the compiler. Classes
 * get their type from `HostServices`, which is empty here and filled by declaration merging;
 * functions, flags and the runtime state theirs directly. The container's lookups and injections
 * go through these entries, so a service has to appear both here and in the merged table before
 * others can ask for it.
 */
import type { AppWindow, DesktopRuntime } from '../../../runtime/api';
import { type Identifier, identifier } from '../../../shared/container';
import { TYPES as COMMON_TYPES } from '../../../shared/targets';

/**
 * What each identifier yields. The composition root merges its table of classes into this, so the identifiers are
 * typed without importing a service. A service that can't import another without a circle names its type from here.
 */
// biome-ignore lint/suspicious/noEmptyInterface: only an interface can be merged into
export interface HostServices {}

/**
 * Makes the identifier of a service whose key in `HostServices` is also its run-time name.
 * `service('Channels')`, for example, carries the name `Channels` and the type
 * `HostServices['Channels']`. A name that hasn't been merged into the interface is a compile
 * error, so a misspelt or removed service shows up before anything runs.
 */
function service<Name extends keyof HostServices>(name: Name): Identifier<HostServices[Name]> {
  return identifier(name);
}

/**
 * The common identifiers come first, so a key repeated below would replace the common one. Key and
 * run-time name are the same for entries made by `service`. `I18n` and `UpdateService` differ,
 * being named `I18nService` and `UpdaterService`, and so call `identifier` and state their type
 * themselves. Anything that refers to those two by text has to use the run-time name, not the key.
 */
export const TYPES = {
  ...COMMON_TYPES,
  Runtime: identifier<DesktopRuntime>('Runtime'),
  IsDevelopmentRun: identifier<boolean>('IsDevelopmentRun'),
  RemoteControl: identifier<(window: AppWindow) => void>('RemoteControl'),
  /** Gives a command line's output, and throws when it fails. */
  CommandRunner: identifier<(commandLine: string) => Buffer>('CommandRunner'),
  /** Where the system keeps the pipe of a name. */
  PipePath: identifier<(name: string) => string>('PipePath'),

  WindowManagementService: service('WindowManagementService'),
  WindowManagementIpcMainMediator: service('WindowManagementIpcMainMediator'),
  WindowFactory: service('WindowFactory'),
  MainWindow: service('MainWindow'),
  SplashWindow: service('SplashWindow'),
  MediaTroubleshootingWindow: service('MediaTroubleshootingWindow'),
  DefaultExternalWindow: service('DefaultExternalWindow'),
  CookiesService: service('CookiesService'),
  CookiesMediator: service('CookiesMediator'),
  PersistentStorage: service('PersistentStorage'),
  PersistentStorageMediator: service('PersistentStorageMediator'),
  TemporaryStorage: service('TemporaryStorage'),
  TemporaryStorageMediator: service('TemporaryStorageMediator'),
  FileService: service('FileService'),
  I18n: identifier<HostServices['I18n']>('I18nService'),
  I18nMediator: service('I18nMediator'),
  ConfigService: service('ConfigService'),
  ConfigIpcMainHandleMediator: service('ConfigIpcMainHandleMediator'),
  ApplicationStateService: service('ApplicationStateService'),
  ApplicationStateMediator: service('ApplicationStateMediator'),
  CDTDebuggerService: service('CDTDebuggerService'),
  SecretStorageService: service('SecretStorageService'),
  CertificateStorageService: service('CertificateStorageService'),
  PageEncryptionService: service('PageEncryptionService'),
  RpcMediator: service('RpcMediator'),
  DocumentSettingsCaller: service('DocumentSettingsCaller'),
  Channels: service('Channels'),

  AutoLoginService: service('AutoLoginService'),
  AutoLoginMediator: service('AutoLoginMediator'),
  AutoLaunchService: service('AutoLaunchService'),
  SuperAppService: service('SuperAppService'),
  TopBarMenu: service('TopBarMenu'),
  DownloadService: service('DownloadService'),
  TrayMenu: service('TrayMenu'),
  DeeplinkController: service('DeeplinkController'),
  RemoteControlFactory: service('RemoteControlFactory'),
  SignInByNerloExternalWindow: service('SignInByNerloExternalWindow'),
  SuperAppLoadingView: service('SuperAppLoadingView'),
  ServiceControllerFactory: service('ServiceControllerFactory'),
  ServiceController: service('ServiceController'),
  UpdateService: identifier<HostServices['UpdateService']>('UpdaterService'),
  ApplicationUpdater: service('ApplicationUpdater'),
  UpdateMediator: service('UpdateMediator'),
  TopBarMediator: service('TopBarMediator'),
  TrayMediator: service('TrayMediator'),
  AutoLaunchIpcMainInvokeMediator: service('AutoLaunchIpcMainInvokeMediator'),
  AutoLaunchFactory: service('AutoLaunchFactory'),
  DownloadHandlerStrategy: service('DownloadHandlerStrategy'),
  QueuedDownloadHandler: service('QueuedDownloadHandler'),
  ParallelDownloadHandler: service('ParallelDownloadHandler'),
  DownloadIpcMainMediator: service('DownloadIpcMainMediator'),
  ProgressService: service('ProgressService'),
  ProgressWebContentsEmitter: service('ProgressWebContentsEmitter'),
  NotificationMediator: service('NotificationMediator'),
  NotificationService: service('NotificationService'),
  BadgeService: service('BadgeService'),
  BadgeIpcMainMediator: service('BadgeIpcMainMediator'),
  BadgeIpcMainInvokeMediator: service('BadgeIpcMainInvokeMediator'),
  ImageGenerationService: service('ImageGenerationService'),
  ImageConvertService: service('ImageConvertService'),
  IconStrategyFactory: service('IconStrategyFactory'),
  IconStrategy: service('IconStrategy'),
  SuperAppFactory: service('SuperAppFactory'),
  SuperAppStoreProxyMediator: service('SuperAppStoreProxyMediator'),

  // Reserved: bound to nothing.
  DialogMessageWindow: identifier<never>('DialogMessageWindow'),
  DialogConfirmationWindow: identifier<never>('DialogConfirmationWindow'),
  RemoteControlMediator: identifier<never>('RemoteControlMediator'),
} as const;
