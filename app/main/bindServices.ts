import type { DesktopRuntime } from '../runtime/api';
import { bindTargets } from '../shared/targets';
import { AutoLaunchFactory } from './services/auto-launch/AutoLaunchFactory';
import { AutoLaunchIpcMainInvokeMediator } from './services/auto-launch/AutoLaunchIpcMainInvokeMediator';
import { AutoLaunchService } from './services/auto-launch/AutoLaunchService';
import { AutoLoginMediator } from './services/auto-login/AutoLoginMediator';
import { AutoLoginService } from './services/auto-login/AutoLoginService';
import { BadgeIpcMainInvokeMediator } from './services/badges/BadgeIpcMainInvokeMediator';
import { BadgeIpcMainMediator } from './services/badges/BadgeIpcMainMediator';
import { BadgeService } from './services/badges/BadgeService';
import { SignInByNerloExternalWindow } from './services/corporate-sign-in/SignInByNerloExternalWindow';
import { DeepLinkControllerService } from './services/deep-links/DeepLinkControllerService';
import { DownloadHandlerStrategy } from './services/downloads/DownloadHandlerStrategy';
import { DownloadIpcMainMediator } from './services/downloads/DownloadIpcMainMediator';
import { DownloadService } from './services/downloads/DownloadService';
import { ParallelDownloadHandler } from './services/downloads/ParallelDownloadHandler';
import { QueuedDownloadHandler } from './services/downloads/QueuedDownloadHandler';
import type { BaseIconStrategy } from './services/icons/BaseIconStrategy';
import { IconStrategyFactory } from './services/icons/IconStrategyFactory';
import { TopBarMediator } from './services/menu/TopBarMediator';
import { TopBarMenu } from './services/menu/TopBarMenu';
import { NotificationMediator } from './services/notifications/NotificationMediator';
import { NotificationService } from './services/notifications/NotificationService';
import { ImageConvertService } from './services/pictures/ImageConvertService';
import { ImageGenerationService } from './services/pictures/ImageGenerationService';
import { ProgressService } from './services/progress/ProgressService';
import { ProgressWebContentsEmitter } from './services/progress/ProgressWebContentsEmitter';
import { windowsPipePath } from './services/remote-control/InputPipes';
import { RemoteControlFactory } from './services/remote-control/RemoteControlFactory';
import { runCommand, type ServiceController } from './services/service-controller/ServiceController';
import { ServiceControllerFactory } from './services/service-controller/ServiceControllerFactory';
import { SuperAppFactory } from './services/super-app/SuperAppFactory';
import { SuperAppLoadingView } from './services/super-app/SuperAppLoadingView';
import { SuperAppService } from './services/super-app/SuperAppService';
import { SuperAppStoreProxyMediator } from './services/super-app/SuperAppStoreProxyMediator';
import { TrayMediator } from './services/tray/TrayMediator';
import { TrayMenu } from './services/tray/TrayMenu';
import { ApplicationUpdater } from './services/updates/ApplicationUpdater';
import { UpdateMediator } from './services/updates/UpdateMediator';
import { UpdateService } from './services/updates/UpdateService';
import { ChannelLayer } from './shell/channels/ChannelLayer';
import { ConfigIpcMainInvokeMediator } from './shell/config/ConfigIpcMainInvokeMediator';
import { ConfigService } from './shell/config/ConfigService';
import { container, TYPES } from './shell/container';
import { CookiesMediator } from './shell/cookies/CookiesMediator';
import { CookiesService } from './shell/cookies/CookiesService';
import { CDTDebuggerService } from './shell/debug-mode/CDTDebuggerService';
import { FileService } from './shell/files/FileService';
import { I18nMediator } from './shell/i18n/I18nMediator';
import { I18nService } from './shell/i18n/I18nService';
import { DesktopLogger } from './shell/logging/DesktopLogger';
import { DocumentSettingsCaller, RpcMediator } from './shell/rpc';
import { CertificateStorageService } from './shell/secrets/CertificateStorageService';
import { PageEncryptionService } from './shell/secrets/PageEncryptionService';
import { SecretStorageService } from './shell/secrets/SecretStorageService';
import { PersistentStorageMediator } from './shell/settings/PersistentStorageMediator';
import { PersistentStorageService } from './shell/settings/PersistentStorageService';
import { TemporaryStorageMediator } from './shell/settings/TemporaryStorageMediator';
import { TemporaryStorageService } from './shell/settings/TemporaryStorageService';
import { ApplicationStateMediator } from './shell/state/ApplicationStateMediator';
import { ApplicationStateService } from './shell/state/ApplicationStateService';
import { DefaultExternalWindow } from './shell/windows/DefaultExternalWindow';
import { MainWindow } from './shell/windows/MainWindow';
import { MediaTroubleshootingWindow } from './shell/windows/MediaTroubleshootingWindow';
import { SplashWindow } from './shell/windows/SplashWindow';
import { WindowFactory } from './shell/windows/WindowFactory';
import { WindowManagementIpcMainMediator } from './shell/windows/WindowManagementIpcMainMediator';
import { WindowManagementService } from './shell/windows/WindowManagementService';

/** The class behind each identifier of `TYPES`. */
const serviceClasses = {
  Logger: DesktopLogger,
  WindowManagementService,
  WindowManagementIpcMainMediator,
  WindowFactory,
  MainWindow,
  SplashWindow,
  MediaTroubleshootingWindow,
  DefaultExternalWindow,
  CookiesService,
  CookiesMediator,
  PersistentStorage: PersistentStorageService,
  PersistentStorageMediator,
  TemporaryStorage: TemporaryStorageService,
  TemporaryStorageMediator,
  FileService,
  I18n: I18nService,
  I18nMediator,
  ConfigService,
  ConfigIpcMainHandleMediator: ConfigIpcMainInvokeMediator,
  ApplicationStateService,
  ApplicationStateMediator,
  CDTDebuggerService,
  SecretStorageService,
  CertificateStorageService,
  PageEncryptionService,
  RpcMediator,
  DocumentSettingsCaller,
  Channels: ChannelLayer,

  AutoLoginService,
  AutoLoginMediator,
  AutoLaunchService,
  SuperAppService,
  SuperAppStoreProxyMediator,
  TopBarMenu,
  DownloadService,
  DeeplinkController: DeepLinkControllerService,
  TrayMenu,
  RemoteControlFactory,
  SignInByNerloExternalWindow,
  SuperAppLoadingView,
  ServiceControllerFactory,
  UpdateService,
  UpdateMediator,
  ApplicationUpdater,
  TopBarMediator,
  TrayMediator,
  AutoLaunchIpcMainInvokeMediator,
  AutoLaunchFactory,
  DownloadHandlerStrategy,
  QueuedDownloadHandler,
  ParallelDownloadHandler,
  DownloadIpcMainMediator,
  ProgressService,
  ProgressWebContentsEmitter,
  NotificationService,
  NotificationMediator,
  BadgeService,
  BadgeIpcMainMediator,
  BadgeIpcMainInvokeMediator,
  ImageGenerationService,
  ImageConvertService,
  IconStrategyFactory,
  SuperAppFactory,
};

type Services = { [Name in keyof typeof serviceClasses]: InstanceType<(typeof serviceClasses)[Name]> };

declare module './shell/container/types' {
  interface HostServices extends Services {
    ServiceController: ServiceController;
    IconStrategy: BaseIconStrategy;
  }
}

/** The composition root. Nothing is built here: a service comes to be when it is first asked for. */
export function bindServices(runtime: DesktopRuntime, isDevelopmentRun: boolean): void {
  container.unbindAll();
  bindTargets(container, 'main');
  // The runtime has the last word on where it runs.
  container.rebind(TYPES.PlatformTarget).toConstant(runtime.app.platform);
  container.rebind(TYPES.ArchTarget).toConstant(runtime.app.arch);
  container.bind(TYPES.Runtime).toConstant(runtime);
  container
    .bind(TYPES.IconStrategy)
    .toComputed(() => container.get(TYPES.IconStrategyFactory).from(runtime.app.platform));
  container.bind(TYPES.IsDevelopmentRun).toConstant(isDevelopmentRun);
  container.bind(TYPES.RemoteControl).toConstant((window) => container.get(TYPES.RemoteControlFactory).create(window));
  container.bind(TYPES.ServiceController).toComputed(() => container.get(TYPES.ServiceControllerFactory).create());
  container.bind(TYPES.CommandRunner).toConstant(runCommand);
  container.bind(TYPES.PipePath).toConstant(windowsPipePath);
  for (const name of Object.keys(serviceClasses) as (keyof Services)[]) {
    container.bind<unknown>(TYPES[name]).to(serviceClasses[name]);
  }
}
