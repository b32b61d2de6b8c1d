import type { DesktopRuntime } from '../runtime/api';
import { bindTargets } from '../shared/targets';
import { AutoLaunchService } from './services/auto-launch/AutoLaunchService';
import { AutoLoginMediator } from './services/auto-login/AutoLoginMediator';
import { AutoLoginService } from './services/auto-login/AutoLoginService';
import { DownloadService } from './services/downloads/DownloadService';
import { TopBarMenu } from './services/menu/TopBarMenu';
import * as placeholders from './services/placeholders';
import { SuperAppService } from './services/super-app/SuperAppService';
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

/** The composition root. Nothing is built here: a service comes to be when it is first asked for. */
export function bindServices(runtime: DesktopRuntime, isDevelopmentRun: boolean): void {
  container.unbindAll();
  bindTargets(container, 'main');
  // The runtime has the last word on where it runs.
  container.rebind(TYPES.PlatformTarget).toConstant(runtime.app.platform);
  container.rebind(TYPES.ArchTarget).toConstant(runtime.app.arch);
  container.bind(TYPES.Runtime).toConstant(runtime);
  container.bind(TYPES.IsDevelopmentRun).toConstant(isDevelopmentRun);
  bindShell();
  bindHostServices();
}

function bindShell(): void {
  container.bind(TYPES.Logger).to(DesktopLogger);
  container.bind(TYPES.WindowManagementService).to(WindowManagementService);
  container.bind(TYPES.WindowManagementIpcMainMediator).to(WindowManagementIpcMainMediator);
  container.bind(TYPES.WindowFactory).to(WindowFactory);
  container.bind(TYPES.MainWindow).to(MainWindow);
  container.bind(TYPES.SplashWindow).to(SplashWindow);
  container.bind(TYPES.MediaTroubleshootingWindow).to(MediaTroubleshootingWindow);
  container.bind(TYPES.DefaultExternalWindow).to(DefaultExternalWindow);
  container.bind(TYPES.CookiesService).to(CookiesService);
  container.bind(TYPES.CookiesMediator).to(CookiesMediator);
  container.bind(TYPES.PersistentStorage).to(PersistentStorageService);
  container.bind(TYPES.PersistentStorageMediator).to(PersistentStorageMediator);
  container.bind(TYPES.TemporaryStorage).to(TemporaryStorageService);
  container.bind(TYPES.TemporaryStorageMediator).to(TemporaryStorageMediator);
  container.bind(TYPES.FileService).to(FileService);
  container.bind(TYPES.I18n).to(I18nService);
  container.bind(TYPES.I18nMediator).to(I18nMediator);
  container.bind(TYPES.ConfigService).to(ConfigService);
  container.bind(TYPES.ConfigIpcMainHandleMediator).to(ConfigIpcMainInvokeMediator);
  container.bind(TYPES.ApplicationStateService).to(ApplicationStateService);
  container.bind(TYPES.ApplicationStateMediator).to(ApplicationStateMediator);
  container.bind(TYPES.CDTDebuggerService).to(CDTDebuggerService);
  container.bind(TYPES.SecretStorageService).to(SecretStorageService);
  container.bind(TYPES.CertificateStorageService).to(CertificateStorageService);
  container.bind(TYPES.PageEncryptionService).to(PageEncryptionService);
  container.bind(TYPES.RpcMediator).to(RpcMediator);
  container.bind(TYPES.DocumentSettingsCaller).to(DocumentSettingsCaller);
  container.bind(TYPES.Channels).to(ChannelLayer);
}

function bindHostServices(): void {
  container.bind(TYPES.AutoLoginService).to(AutoLoginService);
  container.bind(TYPES.AutoLoginMediator).to(AutoLoginMediator);
  container.bind(TYPES.AutoLaunchService).to(AutoLaunchService);
  container.bind(TYPES.SuperAppService).to(SuperAppService);
  container.bind(TYPES.TopBarMenu).to(TopBarMenu);
  container.bind(TYPES.DownloadService).to(DownloadService);
  container.bind(TYPES.RemoteControl).toConstant((window) => container.get(TYPES.RemoteControlFactory).create(window));
  container.bind(TYPES.TrayMenu).to(placeholders.TrayMenu);
  container.bind(TYPES.DeeplinkController).to(placeholders.DeepLinkControllerService);
  container.bind(TYPES.RemoteControlFactory).to(placeholders.RemoteControlFactory);
  container.bind(TYPES.SignInByNerloExternalWindow).to(placeholders.SignInByNerloExternalWindow);
  container.bind(TYPES.SuperAppLoadingView).to(placeholders.SuperAppLoadingView);
  container.bind(TYPES.ServiceControllerFactory).to(placeholders.ServiceControllerFactory);
  container.bind(TYPES.ServiceController).to(placeholders.ServiceController);
  container.bind(TYPES.UpdateService).to(placeholders.UpdateService);
  container.bind(TYPES.UpdateMediator).to(placeholders.UpdateMediator);
  container.bind(TYPES.TopBarMediator).to(placeholders.TopBarMediator);
  container.bind(TYPES.TrayMediator).to(placeholders.TrayMediator);
  container.bind(TYPES.AutoLaunchIpcMainInvokeMediator).to(placeholders.AutoLaunchIpcMainInvokeMediator);
  container.bind(TYPES.AutoLaunchFactory).to(placeholders.AutoLaunchFactory);
  container.bind(TYPES.DownloadHandlerStrategy).to(placeholders.DownloadHandlerStrategy);
  container.bind(TYPES.QueuedDownloadHandler).to(placeholders.QueuedDownloadHandler);
  container.bind(TYPES.ParallelDownloadHandler).to(placeholders.ParallelDownloadHandler);
  container.bind(TYPES.DownloadIpcMainMediator).to(placeholders.DownloadIpcMainMediator);
  container.bind(TYPES.ProgressService).to(placeholders.ProgressService);
  container.bind(TYPES.ProgressWebContentsEmitter).to(placeholders.ProgressWebContentsEmitter);
  container.bind(TYPES.NotificationService).to(placeholders.NotificationService);
  container.bind(TYPES.BadgeService).to(placeholders.BadgeService);
  container.bind(TYPES.BadgeIpcMainMediator).to(placeholders.BadgeIpcMainMediator);
  container.bind(TYPES.BadgeIpcMainInvokeMediator).to(placeholders.BadgeIpcMainInvokeMediator);
  container.bind(TYPES.ImageGenerationService).to(placeholders.ImageGenerationService);
  container.bind(TYPES.ImageConvertService).to(placeholders.ImageConvertService);
  container.bind(TYPES.SuperAppFactory).to(placeholders.SuperAppFactory);
  container.bind(TYPES.SuperAppStoreProxyMediator).to(placeholders.SuperAppStoreProxyMediator);
}
