import type { AppWindow, DesktopRuntime } from '../../../runtime/api';
import { identifier } from '../../../shared/container';
import { TYPES as COMMON_TYPES } from '../../../shared/targets';
import type { AutoLaunchService } from '../../services/auto-launch/AutoLaunchService';
import type { AutoLoginMediator } from '../../services/auto-login/AutoLoginMediator';
import type { AutoLoginService } from '../../services/auto-login/AutoLoginService';
import type { DownloadService } from '../../services/downloads/DownloadService';
import type { TopBarMenu } from '../../services/menu/TopBarMenu';
import type * as placeholders from '../../services/placeholders';
import type { SuperAppService } from '../../services/super-app/SuperAppService';
import type { ChannelLayer } from '../channels/ChannelLayer';
import type { ConfigIpcMainInvokeMediator } from '../config/ConfigIpcMainInvokeMediator';
import type { ConfigService } from '../config/ConfigService';
import type { CookiesMediator } from '../cookies/CookiesMediator';
import type { CookiesService } from '../cookies/CookiesService';
import type { CDTDebuggerService } from '../debug-mode/CDTDebuggerService';
import type { FileService } from '../files/FileService';
import type { I18nMediator } from '../i18n/I18nMediator';
import type { I18nService } from '../i18n/I18nService';
import type { DocumentSettingsCaller } from '../rpc/DocumentSettingsCaller';
import type { RpcMediator } from '../rpc/RpcMediator';
import type { CertificateStorageService } from '../secrets/CertificateStorageService';
import type { PageEncryptionService } from '../secrets/PageEncryptionService';
import type { SecretStorageService } from '../secrets/SecretStorageService';
import type { PersistentStorageMediator } from '../settings/PersistentStorageMediator';
import type { PersistentStorageService } from '../settings/PersistentStorageService';
import type { TemporaryStorageMediator } from '../settings/TemporaryStorageMediator';
import type { TemporaryStorageService } from '../settings/TemporaryStorageService';
import type { ApplicationStateMediator } from '../state/ApplicationStateMediator';
import type { ApplicationStateService } from '../state/ApplicationStateService';
import type { DefaultExternalWindow } from '../windows/DefaultExternalWindow';
import type { MainWindow } from '../windows/MainWindow';
import type { MediaTroubleshootingWindow } from '../windows/MediaTroubleshootingWindow';
import type { SplashWindow } from '../windows/SplashWindow';
import type { WindowFactory } from '../windows/WindowFactory';
import type { WindowManagementIpcMainMediator } from '../windows/WindowManagementIpcMainMediator';
import type { WindowManagementService } from '../windows/WindowManagementService';

/** Only types are imported here, so every service may import this table. */
export const TYPES = {
  ...COMMON_TYPES,
  Runtime: identifier<DesktopRuntime>('Runtime'),
  IsDevelopmentRun: identifier<boolean>('IsDevelopmentRun'),

  WindowManagementService: identifier<WindowManagementService>('WindowManagementService'),
  WindowManagementIpcMainMediator: identifier<WindowManagementIpcMainMediator>('WindowManagementIpcMainMediator'),
  WindowFactory: identifier<WindowFactory>('WindowFactory'),
  MainWindow: identifier<MainWindow>('MainWindow'),
  SplashWindow: identifier<SplashWindow>('SplashWindow'),
  MediaTroubleshootingWindow: identifier<MediaTroubleshootingWindow>('MediaTroubleshootingWindow'),
  DefaultExternalWindow: identifier<DefaultExternalWindow>('DefaultExternalWindow'),
  CookiesService: identifier<CookiesService>('CookiesService'),
  CookiesMediator: identifier<CookiesMediator>('CookiesMediator'),
  PersistentStorage: identifier<PersistentStorageService>('PersistentStorage'),
  PersistentStorageMediator: identifier<PersistentStorageMediator>('PersistentStorageMediator'),
  TemporaryStorage: identifier<TemporaryStorageService>('TemporaryStorage'),
  TemporaryStorageMediator: identifier<TemporaryStorageMediator>('TemporaryStorageMediator'),
  FileService: identifier<FileService>('FileService'),
  I18n: identifier<I18nService>('I18nService'),
  I18nMediator: identifier<I18nMediator>('I18nMediator'),
  ConfigService: identifier<ConfigService>('ConfigService'),
  ConfigIpcMainHandleMediator: identifier<ConfigIpcMainInvokeMediator>('ConfigIpcMainHandleMediator'),
  ApplicationStateService: identifier<ApplicationStateService>('ApplicationStateService'),
  ApplicationStateMediator: identifier<ApplicationStateMediator>('ApplicationStateMediator'),
  CDTDebuggerService: identifier<CDTDebuggerService>('CDTDebuggerService'),
  SecretStorageService: identifier<SecretStorageService>('SecretStorageService'),
  CertificateStorageService: identifier<CertificateStorageService>('CertificateStorageService'),
  PageEncryptionService: identifier<PageEncryptionService>('PageEncryptionService'),
  RpcMediator: identifier<RpcMediator>('RpcMediator'),
  DocumentSettingsCaller: identifier<DocumentSettingsCaller>('DocumentSettingsCaller'),
  Channels: identifier<ChannelLayer>('Channels'),

  AutoLoginService: identifier<AutoLoginService>('AutoLoginService'),
  AutoLoginMediator: identifier<AutoLoginMediator>('AutoLoginMediator'),
  AutoLaunchService: identifier<AutoLaunchService>('AutoLaunchService'),
  SuperAppService: identifier<SuperAppService>('SuperAppService'),
  TopBarMenu: identifier<TopBarMenu>('TopBarMenu'),
  DownloadService: identifier<DownloadService>('DownloadService'),
  RemoteControl: identifier<(window: AppWindow) => void>('RemoteControl'),
  TrayMenu: identifier<placeholders.TrayMenu>('TrayMenu'),
  DeeplinkController: identifier<placeholders.DeepLinkControllerService>('DeeplinkController'),
  RemoteControlFactory: identifier<placeholders.RemoteControlFactory>('RemoteControlFactory'),
  SignInByNerloExternalWindow: identifier<placeholders.SignInByNerloExternalWindow>('SignInByNerloExternalWindow'),
  SuperAppLoadingView: identifier<placeholders.SuperAppLoadingView>('SuperAppLoadingView'),
  ServiceControllerFactory: identifier<placeholders.ServiceControllerFactory>('ServiceControllerFactory'),
  ServiceController: identifier<placeholders.ServiceController>('ServiceController'),
  UpdateService: identifier<placeholders.UpdateService>('UpdaterService'),
  UpdateMediator: identifier<placeholders.UpdateMediator>('UpdateMediator'),
  TopBarMediator: identifier<placeholders.TopBarMediator>('TopBarMediator'),
  TrayMediator: identifier<placeholders.TrayMediator>('TrayMediator'),
  AutoLaunchIpcMainInvokeMediator: identifier<placeholders.AutoLaunchIpcMainInvokeMediator>(
    'AutoLaunchIpcMainInvokeMediator',
  ),
  AutoLaunchFactory: identifier<placeholders.AutoLaunchFactory>('AutoLaunchFactory'),
  DownloadHandlerStrategy: identifier<placeholders.DownloadHandlerStrategy>('DownloadHandlerStrategy'),
  QueuedDownloadHandler: identifier<placeholders.QueuedDownloadHandler>('QueuedDownloadHandler'),
  ParallelDownloadHandler: identifier<placeholders.ParallelDownloadHandler>('ParallelDownloadHandler'),
  DownloadIpcMainMediator: identifier<placeholders.DownloadIpcMainMediator>('DownloadIpcMainMediator'),
  ProgressService: identifier<placeholders.ProgressService>('ProgressService'),
  ProgressWebContentsEmitter: identifier<placeholders.ProgressWebContentsEmitter>('ProgressWebContentsEmitter'),
  NotificationService: identifier<placeholders.NotificationService>('NotificationService'),
  BadgeService: identifier<placeholders.BadgeService>('BadgeService'),
  BadgeIpcMainMediator: identifier<placeholders.BadgeIpcMainMediator>('BadgeIpcMainMediator'),
  BadgeIpcMainInvokeMediator: identifier<placeholders.BadgeIpcMainInvokeMediator>('BadgeIpcMainInvokeMediator'),
  ImageGenerationService: identifier<placeholders.ImageGenerationService>('ImageGenerationService'),
  ImageConvertService: identifier<placeholders.ImageConvertService>('ImageConvertService'),
  SuperAppFactory: identifier<placeholders.SuperAppFactory>('SuperAppFactory'),
  SuperAppStoreProxyMediator: identifier<placeholders.SuperAppStoreProxyMediator>('SuperAppStoreProxyMediator'),

  // Reserved: bound to nothing.
  DialogMessageWindow: identifier<never>('DialogMessageWindow'),
  DialogConfirmationWindow: identifier<never>('DialogConfirmationWindow'),
  RemoteControlMediator: identifier<never>('RemoteControlMediator'),
} as const;
