import { offlineManager } from '../../connection/offline';
import { loginUserManager } from '../../connection/session';
import {
  type ClientEvent,
  currentOwner,
  FORWARD_EVENT,
  SEND_EVENT,
  sentEvents,
  socketIOManager,
} from '../../connection/socket';
import { APP_EVENTS, channel, eventBus } from '../../core/bus';
import { CHAT_TYPES, SEND_MESSAGE_TYPE, USER_TYPES } from '../../core/consts';
import { attempt } from '../../core/logging';
import { route } from '../../records/living';
import {
  deletedId,
  isLocalCopy,
  type MessageAttributes,
  type MessageRecord,
  SILENT_STATUS,
} from '../../records/messages';
import type { OutgoingForward, OutgoingMessage, SendOptions } from '../outgoing/OutgoingMessage';
import { Burst, type Completion } from './Burst';
import { keptFiles } from './keptFiles';
import { forwardEvent, leavingEvent } from './leavingEvent';
import { storedMessages } from './storedMessages';
import { tellLost } from './tellLost';
import { type Transfer, UnsentMessage } from './UnsentMessage';

const WAITING = { isSending: true, isFailed: false };
const FAILED = { isSending: false, isFailed: true };

const emit = ({ name, payload }: ClientEvent) => socketIOManager.emit(name, payload);

/** They carry the local copy. */
type LocalEvent =
  typeof APP_EVENTS.NEW_LOCAL_MESSAGE | typeof APP_EVENTS.UPDATE_MESSAGE | typeof APP_EVENTS.UPDATE_PREVIEW_MESSAGE;

interface Delivery extends SendOptions {
  /** What was written offline goes to the outbox, instead of waiting for the user's repeat. */
  evenOffline?: boolean;
}

/**
 * Every message in here has been shown to the user and is neither confirmed nor deleted. It outlives its dialog, a
 * reload and the session; one whose file is not uploaded yet comes back by `resumeUploads`. Nothing is sent a second
 * time but by `repeat`.
 */
class UnsentMessages {
  private owner?: string;
  private isGuest = false;
  private readonly byLocalId = new Map<unknown, UnsentMessage>();
  private readonly burst = new Burst((arrivals) => {
    const deliveries = arrivals.map(({ message, options }) => this.enter(message, options));
    this.save();
    for (const deliver of deliveries) attempt('The message of an uploaded file could not be sent', deliver);
  });

  /** Answers the way to stop, which leaves page storage as it is. */
  start(): () => void {
    const chats = channel('chats-channel');
    chats.reply(APP_EVENTS.LAST_UNSENT_MESSAGE, (roomID: string | null) => this.inRoom(roomID).at(-1));
    const stops = [
      route(eventBus, {
        [APP_EVENTS.NEW_MESSAGE]: (record) => this.confirm([record]),
        [APP_EVENTS.MESSAGES_FETCHED]: (records) => this.confirm(records),
        [APP_EVENTS.DELETE_MESSAGE]: (deletion) => this.drop([deletedId(deletion), deletion.localID]),
        [APP_EVENTS.DELETE_ROOM]: ({ roomID }) => this.loseRoom(roomID ?? ''),
      }),
      route(sentEvents, { [SEND_EVENT]: this.handleLeft, [FORWARD_EVENT]: this.handleLeft }),
      loginUserManager.onSessionEnd(() => this.endSession()),
      () => chats.stopReplying(APP_EVENTS.LAST_UNSENT_MESSAGE),
      () => this.forget(),
    ];
    return () => {
      for (const stop of stops) stop();
    };
  }

  /** Stores the message, shows it, and sends it unless it was written offline. */
  send(message: OutgoingMessage, delivery?: Delivery): void {
    const deliver = this.enter(message, delivery);
    this.save();
    deliver();
  }

  /** They leave together, whatever the offline state, as what goes along with them does. */
  forward(forwards: OutgoingForward[]): void {
    const shows = forwards.map((each) => this.take(each));
    this.save();
    for (const show of shows) show();
    emit(forwardEvent(forwards.map(({ socket }) => socket)));
  }

  /** Sends the message of a file that has arrived, in one write of the store with others that arrive about now. */
  sendInTurn(localID: string, complete: Completion): void {
    this.burst.add(localID, complete, this.byLocalId.size);
  }

  /**
   * Shows a message whose file is still on its way. The transfer calls `send` when it is done. One that goes on after
   * a restart was sent before.
   */
  keep({ socket, local }: OutgoingMessage, transfer: Transfer, isSentNow: boolean): void {
    const message = new UnsentMessage(socket, local, transfer);
    this.current.set(socket.localID, message);
    this.announce(APP_EVENTS.NEW_LOCAL_MESSAGE, message, { isSentNow });
  }

  /** Changes a local copy, and tells of it by the given event of the bus. */
  change(localID: string, changes: MessageAttributes, event: LocalEvent = APP_EVENTS.UPDATE_MESSAGE): void {
    const message = this.current.get(localID);
    if (!message) return;
    message.local = { ...message.local, ...changes };
    if (!message.lacksFile) this.save();
    this.announce(event, message);
  }

  /** Sends a failed message again under the same local id, so that the server can tell it from a new one. */
  repeat(localID: string): void {
    const message = this.current.get(localID);
    if (!message?.local.isFailed || offlineManager.showStatus) return;
    if (message.lacksFile) {
      message.transfer?.repeat();
    } else {
      this.change(localID, WAITING);
      if (!message.isInOutbox) emit(leavingEvent(message.socket));
    }
  }

  /** They have arrived, or the user has given them up. What has not left never does. */
  drop(localIds: unknown[], save = () => this.save()): void {
    const { current } = this;
    const messages = localIds.flatMap((localID) => current.get(localID) ?? []);
    for (const message of messages) this.discard(message);
    if (messages.length > 0) save();
  }

  /** The chat has gone. No server takes them any more. */
  loseRoom(roomID: string): void {
    const lost = this.inRoom(roomID);
    this.drop(lost.map(({ localID }) => localID));
    // A group goes by other people's will, too.
    if (lost.length > 0 && roomID.startsWith(`${CHAT_TYPES.ROOM}-`)) void tellLost(roomID, lost);
  }

  /** The chat's local copies, oldest first. */
  inRoom(roomID: string | null): MessageAttributes[] {
    return this.all().filter((local) => local.roomID === roomID);
  }

  /** Those that leave by themselves when the line is there. */
  waitingIn(roomID: string): MessageAttributes[] {
    return this.inRoom(roomID).filter(({ localID }) => this.byLocalId.get(localID)?.isInOutbox);
  }

  all(): MessageAttributes[] {
    return [...this.current.values()].map(({ local }) => ({ ...local }));
  }

  /** Nobody but the same user on the same server finds them again. A guest always comes back as somebody else. */
  private endSession(): void {
    const messages = this.isGuest ? [...this.byLocalId.values()] : [];
    for (const message of messages) this.discard(message);
    this.save();
    this.forget();
  }

  /** Those of the user and the server of this moment. */
  private get current(): Map<unknown, UnsentMessage> {
    const owner = currentOwner();
    if (owner && owner !== this.owner) this.restore(owner);
    return this.byLocalId;
  }

  private restore(owner: string): void {
    this.forget();
    this.owner = owner;
    this.isGuest = loginUserManager.getUserType() === USER_TYPES.EXTERNAL;
    for (const { socket, local } of storedMessages.read(owner)) {
      const message = new UnsentMessage(socket, local);
      this.byLocalId.set(socket.localID, message);
      if (!local.isFailed && !message.isInOutbox) this.handleSent(socket.localID);
    }
  }

  private readonly handleLeft = ({ localID }: { localID: string | string[] }): void => {
    for (const each of [localID].flat()) this.handleSent(each);
  };

  private handleSent(localID: string): void {
    const message = this.current.get(localID);
    message?.awaitEcho(() => this.change(localID, FAILED));
    if (message?.local.isFailed) this.change(localID, WAITING);
  }

  private confirm(records: MessageRecord[]): void {
    const ownId = loginUserManager.getUserId();
    // A local id is unique only to its sender.
    const echoes = records.filter((each) => each.userID === ownId && !isLocalCopy(each));
    const localIds = echoes.flatMap(({ localID }) => localID ?? []);
    this.drop(localIds, () => {
      storedMessages.strikeOut(localIds);
      this.burst.writeSoon(this.byLocalId.size);
    });
  }

  private discard(message: UnsentMessage): void {
    const { localID } = message.socket;
    const { attachmentID } = message.local;
    this.byLocalId.delete(localID);
    message.withdraw();
    // The composer keeps it until all that was sent with it lies on disk, too.
    if (attachmentID) eventBus.trigger(APP_EVENTS.DELETE_MESSAGES_MEDIA_KEYBOARD, attachmentID);
    if (message.local.file) void keptFiles.remove(localID);
  }

  private forget(): void {
    const messages = [...this.byLocalId.values()];
    this.byLocalId.clear();
    this.burst.end();
    this.owner = undefined;
    for (const message of messages) message.release();
  }

  /** Answers the way to show and send it, for when it is stored. */
  private enter({ socket, local }: OutgoingMessage, { type, evenOffline }: Delivery = {}): () => void {
    const payload = type === SEND_MESSAGE_TYPE.WITHOUT_SOUND ? { ...socket, silent: SILENT_STATUS.ENABLED } : socket;
    const show = this.take({ socket: payload, local });
    return () => {
      show();
      if (!local.isFailed || evenOffline) socketIOManager.emit(SEND_EVENT, payload);
    };
  }

  /** Answers the way to show it. */
  private take({ socket, local }: OutgoingMessage | OutgoingForward): () => void {
    // A reply or a forward may name a file that has long been stored.
    const copy = { ...local, ...(local.isFailed ? FAILED : WAITING), ...(local.file && { isFileUploading: false }) };
    const former = this.current.get(socket.localID);
    const message = former ?? new UnsentMessage(socket, copy);
    this.current.set(socket.localID, Object.assign(message, { socket, local: copy }));
    return () => this.announce(APP_EVENTS.NEW_LOCAL_MESSAGE, message, { isSentNow: !former });
  }

  private save(): void {
    const lasting = [...this.byLocalId.values()].filter(({ lacksFile }) => !lacksFile);
    const messages = lasting.map(({ socket, local }) => ({ socket, local }));
    if (this.owner) storedMessages.write(this.owner, messages);
  }

  /** A copy, because those who hear it write into it. `isSentNow`: at the user's send, and not when its file arrives. */
  private announce(event: LocalEvent, { local }: UnsentMessage, { isSentNow = false } = {}): void {
    eventBus.trigger(event, { ...local }, { isSentNow });
  }
}

export const unsentMessages = new UnsentMessages();

/** The "Redo" of a failed message of any kind. Its row stays, and follows by itself. */
export function repeatMessage({ attributes }: { attributes: MessageRecord }): void {
  if (attributes.localID) unsentMessages.repeat(attributes.localID);
}
