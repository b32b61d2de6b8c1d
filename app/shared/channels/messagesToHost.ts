import * as z from 'zod/mini';
import { BadgeInfoType, type BadgeStyle, badgeCountSchema, badgeStyleSchema } from '../records/badges';
import {
  type CaptureSourceRecord,
  callRequestSchema,
  captureCommandSchema,
  captureSourceOptionsSchema,
  confIdSchema,
  type DisplayRecord,
  type MediaAccessStatus,
  mediaKindSchema,
} from '../records/calls';
import { type AutoLoginMethod, type AutoLoginMethodError, downloadRequestSchema } from '../records/hostServices';
import { pageNoticeSchema } from '../records/notices';
import { type Language, languageSchema, type StartFacts } from '../records/settings';
import { storeResponseSchema, storeStateSchema } from '../records/storeProxy';
import { type RpcOutcome, rpcCallSchema, rpcSubscriptionSchema } from '../rpc/protocol';
import {
  CALL_REQUEST,
  DIALOG,
  invoke,
  LOADER,
  MAIN,
  messenger,
  messengerBridge,
  PANEL,
  PICKER,
  SPLASH,
  send,
  sendSync,
  TROUBLESHOOTING,
} from './declare';
import {
  CookiesEvent,
  IpcApplicationStateEvent,
  IpcAutoLaunchEvent,
  IpcAutoLoginEvent,
  IpcBadgeEvent,
  IpcCaptureEvent,
  IpcConferenceEvent,
  IpcConfigEvent,
  IpcDeeplinkEvent,
  IpcDownloadEvent,
  IpcEntryEvent,
  IpcI18nEvent,
  IpcNotificationEvent,
  IpcPersistentStorageEvent,
  IpcPlatformEvent,
  IpcRpcEvent,
  IpcStoreProxyEvent,
  IpcTemporaryStorageEvent,
  IpcTopBarEvent,
  IpcTrayMenuEvent,
  IpcWindowManagementEvent,
} from './names';
import { RemoteControlEvent, RemoteControlSocket } from './remoteControlNames';

function lengthAsJson(value: unknown): number {
  try {
    return (JSON.stringify(value) ?? '').length;
  } catch {
    return Number.POSITIVE_INFINITY;
  }
}

const atMost = (characters: number) => z.unknown().check(z.refine((value) => lengthAsJson(value) <= characters));

const name = z.string().check(z.maxLength(256));
const address = z.string().check(z.maxLength(4096));
const smallValue = atMost(65_536);
/** Well above what page storage takes, so that a value too large for it is refused there, as "full". */
export const MAX_STORAGE_TEXT_LENGTH = 32 * 1024 * 1024;
const storageText = z.string().check(z.maxLength(MAX_STORAGE_TEXT_LENGTH));
/** In base64. A drawing of 100 KB is the longest that any page shows. */
const drawing = z.base64().check(z.maxLength(133_336));
const pixels = z.int().check(z.positive(), z.maximum(32_767));
/** Senders pass the text "true", which nobody reads. */
const unread = z.nullish(name);
const styled = z.object({ style: badgeStyleSchema });
const optionallyStyled = z.object({ style: z.optional(badgeStyleSchema) });
const rpcLinks = { bridges: [MAIN, PANEL] };

/** Everything that a page can ask of the host. */
export const messagesToHost = {
  [IpcPersistentStorageEvent.getValue]: sendSync<unknown>()(
    { pages: [MAIN, SPLASH, TROUBLESHOOTING], bridges: [PANEL, LOADER, DIALOG] },
    name,
  ),
  [IpcPersistentStorageEvent.setValue]: send(messenger, name, smallValue),
  [IpcTemporaryStorageEvent.getValue]: sendSync<unknown>()(messenger, name),
  [IpcTemporaryStorageEvent.setValue]: sendSync<unknown>()(messenger, name, atMost(1_048_576)),
  [IpcTemporaryStorageEvent.removeValue]: sendSync<boolean>()(messenger, name),
  [IpcTemporaryStorageEvent.clearAllData]: sendSync<boolean>()({}),

  [IpcI18nEvent.getLanguage]: sendSync<Language>()(messenger),
  [IpcI18nEvent.getTranslation]: sendSync<string>()({ pages: [PICKER, SPLASH, TROUBLESHOOTING] }, name),
  [IpcI18nEvent.changeTranslation]: send(
    messenger,
    z.nullish(z.union([languageSchema, name, z.literal(false)])),
    z.nullish(name),
  ),
  [IpcConfigEvent.getApplicationVersionData]: invoke<string>()({ pages: [SPLASH] }),
  [IpcConfigEvent.getApplicationDescriptionData]: invoke<string>()({ pages: [SPLASH] }),

  [IpcApplicationStateEvent.userLoggedIn]: send(messenger, z.nullish(name)),
  [IpcApplicationStateEvent.userLoggedOut]: send(messenger),
  [IpcApplicationStateEvent.resetApplicationDataToDefaultAndRelaunch]: send(messenger),
  [IpcApplicationStateEvent.encipheredDataOutOfReach]: send(messenger),
  [IpcApplicationStateEvent.resetWarning]: send(messenger, name),
  [IpcApplicationStateEvent.reload]: send(messenger),
  [IpcWindowManagementEvent.createAndShowWindow]: send(messenger, z.object({ token: name })),
  [IpcTopBarEvent.debuggingState]: invoke<boolean>()(messengerBridge),

  [IpcEntryEvent.changeServer]: send(messengerBridge, address),
  [IpcEntryEvent.setInitialTheme]: send(messenger, name),
  [IpcEntryEvent.appFocus]: send(messenger, unread),
  [IpcEntryEvent.getAppData]: sendSync<string>()({}),
  [IpcEntryEvent.getStartFacts]: sendSync<StartFacts>()(messengerBridge),
  [IpcEntryEvent.online]: send(messenger),
  [IpcEntryEvent.offline]: send(messenger),

  [IpcConferenceEvent.startCall]: send(messenger, callRequestSchema),
  [IpcConferenceEvent.endCall]: send(messenger, unread),
  [IpcConferenceEvent.underWay]: send(messenger, z.boolean()),
  [IpcConferenceEvent.answerVoice]: send({ pages: [CALL_REQUEST] }, unread, confIdSchema),
  [IpcConferenceEvent.discard]: send({ pages: [CALL_REQUEST] }, unread, confIdSchema),
  [IpcCaptureEvent.toMain]: send({ pages: [MAIN, PICKER] }, captureCommandSchema),
  [IpcCaptureEvent.pickerReady]: send({ pages: [PICKER] }),
  [IpcCaptureEvent.pickerError]: send({ pages: [PICKER] }, smallValue),

  [IpcPlatformEvent.isEncryptionAvailable]: sendSync<boolean>()({ ...messenger, raises: true }),
  [IpcPlatformEvent.encrypt]: sendSync<string>()({ ...messenger, raises: true }, storageText),
  [IpcPlatformEvent.decrypt]: sendSync<string>()({ ...messenger, raises: true }, storageText),
  [IpcPlatformEvent.decryptAll]: sendSync<string[]>()({ ...messenger, raises: true }, z.array(storageText)),
  [IpcPlatformEvent.getCaptureSources]: invoke<CaptureSourceRecord[]>()(
    { bridges: [MAIN, PICKER] },
    captureSourceOptionsSchema,
  ),
  [IpcPlatformEvent.getPrimaryDisplay]: sendSync<DisplayRecord>()({ bridges: [MAIN, PICKER] }),
  [IpcPlatformEvent.getMediaAccessStatus]: sendSync<MediaAccessStatus>()(
    { bridges: [TROUBLESHOOTING] },
    mediaKindSchema,
  ),
  [IpcPlatformEvent.paintDrawing]: invoke<string | undefined>()(messenger, drawing, z.optional(pixels)),

  [CookiesEvent.Get]: invoke<object | null>()({}, z.object({ name, url: z.optional(address) })),
  [CookiesEvent.Set]: invoke<void>()({}, z.looseObject({ name, value: address, url: z.optional(address) })),
  [CookiesEvent.Delete]: invoke<void>()({}, name, z.optional(address)),
  [CookiesEvent.ClearSpecific]: invoke<void>()({}, address),
  [CookiesEvent.ClearAll]: invoke<void>()({}),
  [CookiesEvent.Flush]: invoke<void>()({}),

  [IpcStoreProxyEvent.response]: send(messenger, storeResponseSchema),
  [IpcStoreProxyEvent.stateChanged]: send(messenger, storeStateSchema),
  [IpcRpcEvent.call]: invoke<RpcOutcome>()(rpcLinks, rpcCallSchema),
  [IpcRpcEvent.subscribe]: send(rpcLinks, rpcSubscriptionSchema),
  [IpcRpcEvent.unsubscribe]: send(rpcLinks, name),

  [IpcBadgeEvent.updateBadgeCount]: send(messenger, badgeCountSchema),
  [IpcBadgeEvent.getTrayBadgeStyle]: sendSync<BadgeStyle | null>()(messenger),
  [IpcBadgeEvent.getTaskbarBadgeStyle]: sendSync<BadgeStyle | null>()(messenger),
  [IpcBadgeEvent.getDefaultTrayBadgeStyle]: invoke<BadgeStyle>()(messenger),
  [IpcBadgeEvent.getDefaultTaskbarBadgeStyle]: invoke<BadgeStyle>()(messenger),
  [IpcBadgeEvent.updateTrayBadgeStyle]: invoke<string>()(messenger, styled),
  [IpcBadgeEvent.updateTaskbarBadgeStyle]: invoke<string>()(messenger, styled),
  [IpcBadgeEvent.getTrayPreview]: invoke<string[]>()(messenger, optionallyStyled),
  [IpcBadgeEvent.getTaskbarPreview]: invoke<string[]>()(messenger, optionallyStyled),
  [IpcBadgeEvent.getBadgeInfoType]: sendSync<BadgeInfoType>()(messenger),
  [IpcBadgeEvent.setBadgeInfoType]: sendSync<BadgeInfoType>()(messenger, z.object({ type: z.enum(BadgeInfoType) })),

  [IpcAutoLoginEvent.getAllAvailableMethods]: sendSync<AutoLoginMethod[]>()(messenger),
  [IpcAutoLoginEvent.getAllMethodErrors]: sendSync<AutoLoginMethodError[]>()(messenger),
  [IpcAutoLoginEvent.getErrorDataByMethodKey]: sendSync<AutoLoginMethodError | undefined>()(messenger, name),
  [IpcAutoLoginEvent.getMethodDataByMethodKey]: sendSync<AutoLoginMethod | undefined>()({}, name),
  [IpcAutoLoginEvent.getFirstAvailableMethodDataWithServerAndOrganization]: sendSync<AutoLoginMethod | undefined>()({}),
  [IpcAutoLoginEvent.useMethodByKey]: sendSync<boolean>()(messenger, name),
  [IpcAutoLaunchEvent.getIsAutoLaunchEnabled]: invoke<boolean>()(messenger),
  [IpcAutoLaunchEvent.enableAutoLaunch]: invoke<void>()({}),
  [IpcAutoLaunchEvent.disableAutoLaunch]: invoke<void>()({}),
  [IpcAutoLaunchEvent.toggleAutoLaunch]: invoke<boolean>()(messenger),
  [IpcDownloadEvent.downloadMultiple]: send(messenger, downloadRequestSchema),
  [IpcNotificationEvent.show]: invoke<void>()(messenger, pageNoticeSchema),
  [IpcNotificationEvent.close]: send(messenger),
  [IpcTrayMenuEvent.setDoNotDisturb]: send(messenger, z.boolean()),
  [IpcDeeplinkEvent.signInByLinkReadyToHandle]: send(messenger),

  isToolsVisible: send(messenger, z.boolean()),
  controlledScreenSize: send(messenger, z.object({ width: z.number(), height: z.number() })),
  controlledScreenPlace: send(messenger, z.object({ left: z.number(), top: z.number() })),
  [RemoteControlEvent.Request]: send(messenger, z.union([name, z.number()]), smallValue),
  [RemoteControlEvent.Pause]: send(messenger),
  [RemoteControlEvent.Stop]: send(messenger),
  [RemoteControlEvent.StopShared]: send(messenger),
  [RemoteControlEvent.StartShared]: send(messenger, name),
  [RemoteControlSocket.emitControlStop]: send(messenger),
  [RemoteControlSocket.onConnect]: send(messenger),
  [RemoteControlSocket.onAuth]: send(messenger),
  [RemoteControlSocket.onDisconnect]: send(messenger),
  [RemoteControlSocket.onError]: send(messenger, smallValue),
  [RemoteControlSocket.onConnectionError]: send(messenger, smallValue),
  [RemoteControlSocket.onErrorMessage]: send(messenger, smallValue),
  [RemoteControlSocket.onControlRequest]: send(messenger, z.object({ masterClientId: z.union([name, z.number()]) })),
  [RemoteControlSocket.onControlResponse]: send(messenger, z.object({ accepted: z.boolean() })),
  [RemoteControlSocket.onControlCommand]: send(messenger, z.object({ command: z.array(z.number()) })),
  [RemoteControlSocket.onControlStop]: send(messenger),
  [RemoteControlSocket.onPairDisconnected]: send(messenger),
};
