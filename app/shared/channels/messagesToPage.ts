import * as z from 'zod/mini';
import { captureCommandSchema, conferenceDataSchema, confIdSchema } from '../records/calls';
import { noticeSubjectSchema } from '../records/notices';
import { storeRequestSchema } from '../records/storeProxy';
import { rpcNoticeSchema } from '../rpc/protocol';
import { CALL_REQUEST, listen, MAIN, messenger, messengerBridge, PANEL } from './declare';
import {
  IpcApplicationStateEvent,
  IpcCaptureEvent,
  IpcConferenceEvent,
  IpcDeeplinkEvent,
  IpcEntryEvent,
  IpcNotificationEvent,
  IpcProgressEvent,
  IpcRpcEvent,
  IpcStoreProxyEvent,
  IpcTopBarEvent,
  IpcTrayMenuEvent,
} from './names';
import { RemoteControlClientServiceEvent, RemoteControlCommand, RemoteControlSocket } from './remoteControlNames';

/** The host passes the text "true", which nobody reads. */
const unread = z.nullish(z.string());

/** Everything that the host can tell a page. */
export const messagesToPage = {
  [IpcEntryEvent.setUpdateSettings]: listen(messenger, z.string()),
  [IpcEntryEvent.setServer]: listen({}, z.string()),
  [IpcApplicationStateEvent.logout]: listen(messenger),
  [IpcApplicationStateEvent.quitting]: listen(messenger),
  [IpcApplicationStateEvent.reloading]: listen(messenger),
  [IpcApplicationStateEvent.askResetWarning]: listen(messenger),

  [IpcConferenceEvent.answerVoice]: listen(messenger, unread, confIdSchema),
  [IpcConferenceEvent.discard]: listen(messenger, unread, confIdSchema),
  [IpcConferenceEvent.requestShown]: listen(messenger, z.boolean()),
  [IpcConferenceEvent.setConferenceData]: listen({ pages: [CALL_REQUEST] }, conferenceDataSchema),
  [IpcCaptureEvent.capture]: listen(messenger, captureCommandSchema),

  [IpcTopBarEvent.renderTopBar]: listen(messengerBridge),
  [IpcTopBarEvent.updateTitle]: listen(messengerBridge, z.string()),
  [IpcProgressEvent.applicationProgress]: listen(messengerBridge, z.number()),

  [IpcStoreProxyEvent.request]: listen(messenger, storeRequestSchema),
  [IpcRpcEvent.notice]: listen({ bridges: [MAIN, PANEL] }, rpcNoticeSchema),

  [IpcDeeplinkEvent.joinByLink]: listen(messenger, z.object({ server: z.string(), token: z.string() })),
  [IpcDeeplinkEvent.redirect]: listen(messenger, z.object({ data: z.string() })),
  [IpcDeeplinkEvent.deepLinkError]: listen(messenger),
  [IpcNotificationEvent.clicked]: listen(messenger, noticeSubjectSchema),
  [IpcTrayMenuEvent.toggleDoNotDisturb]: listen(messenger, z.boolean()),

  [RemoteControlSocket.emitConnect]: listen(messenger),
  [RemoteControlSocket.emitAuth]: listen(messenger),
  [RemoteControlSocket.emitClose]: listen(messenger),
  [RemoteControlSocket.emitErrorMessage]: listen(messenger, z.object({ message: z.string() })),
  [RemoteControlSocket.emitControlRequest]: listen(
    messenger,
    z.object({ slaveClientId: z.union([z.string(), z.number()]) }),
  ),
  [RemoteControlSocket.emitControlResponse]: listen(messenger, z.object({ accepted: z.boolean() })),
  [RemoteControlSocket.emitControlCommand]: listen(messenger, z.object({ command: z.array(z.number()) })),
  [RemoteControlSocket.emitControlStop]: listen(messenger),
  [RemoteControlClientServiceEvent.runningStateChanged]: listen(messenger, z.boolean()),
  [RemoteControlCommand.START]: listen(messenger),
  [RemoteControlCommand.STOP]: listen(messenger),
  [RemoteControlCommand.ACCEPTED]: listen(messenger, z.boolean()),
  [RemoteControlCommand.ERROR]: listen(messenger, z.unknown()),
};
