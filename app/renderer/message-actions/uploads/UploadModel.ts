/*
 * Drives one file message through its upload and hands the finished message to the sending queue.
 * The stage decides which events count: a pause acts on a running upload, a resume on a paused
 * one, and a returning connection on an offline one. The current upload is first the file's and
 * then, if there is a reduced picture, that picture's, so pausing and repeating act on whichever
 * is under way. Once the stored addresses are known, the message waits in the sending order it
 * shares with files sent in the same go. Reaching the end, by success or by removal, takes the
 * listeners off again.
 */
import { APP_EVENTS, channel, createEvents, eventBus } from '../../core/bus';
import { connectivityChecker } from '../../core/connectivity';
import { COMMAND_ENUM, TYPING_STATE } from '../../core/consts';
import { log } from '../../core/logging';
import type { FileRecord } from '../../records/messages';
import type { OutgoingMessage, SendOptions } from '../outgoing/OutgoingMessage';
import { keptFiles } from '../unsent/keptFiles';
import type { Transfer } from '../unsent/UnsentMessage';
import { unsentMessages } from '../unsent/unsentMessages';
import { reducedPictureOf, revokeLocalAddresses, toStoredFile, withLocalAddress } from './fileRecords';
import { isReadable } from './isReadable';
import type { ResumableUpload, UploadFailure } from './ResumableUpload';
import { SendingOrder } from './SendingOrder';
import { showUploadAlert } from './showUploadAlert';
import { UploadService } from './UploadService';

const ACTIONS = { image: TYPING_STATE.SEND_IMAGE, video: TYPING_STATE.SEND_VIDEO, audio: TYPING_STATE.SEND_AUDIO };
const UPLOADING = { isSending: true, isFailed: false, isFileUploading: true, error: undefined };
const STOPPED = { isSending: false, isFailed: true, isFileUploading: false };

/** "offline" goes on by itself when the network or the server is back, "failed" only by the user's repeat. */
type Stage = 'running' | 'paused' | 'offline' | 'failed' | 'done' | 'ended';

/** Takes one file message from the user's send to "sendMessage": first the file, then its preview picture. */
export class UploadModel implements Transfer {
  private stage: Stage = 'running';
  /**
   * Replaced by the preview picture's upload once the file is up, so a repeat after a failed
   * preview does not send the file again.
   */
  private upload?: ResumableUpload;
  private percent = 0;
  private lastNotice = Promise.resolve();
  private readonly record: FileRecord;
  private readonly order: SendingOrder;
  private readonly listener = createEvents();

  constructor(
    private readonly message: OutgoingMessage,
    private readonly content: File,
    private readonly options?: SendOptions,
    /** For a file that has changed before any copy of it lay on disk: no repeat can send it. */
    private readonly comeBack?: () => void,
  ) {
    this.record = withLocalAddress(message.socket.file ?? {}, content);
    // Taken in the constructor because the shared order is forgotten in a microtask: models made
    // in the same synchronous run get the same one.
    this.order = SendingOrder.of(message.socket.roomID ?? '', content);
  }

  get isDone(): boolean {
    return this.stage === 'done';
  }

  handleSend(): void {
    const { message, content, options } = this;
    keptFiles.add({ message, content, options, preview: reducedPictureOf(this.record)?.file });
    this.begin(true);
  }

  begin(isSentNow = false): void {
    const { socket, local } = this.message;
    this.listener
      .listenTo(eventBus, APP_EVENTS.HANDLE_UPLOAD_PAUSE, () => this.handleUploadPause())
      // Stopping one upload pauses them all first, and ends in the deletion of that one's message.
      .listenTo(eventBus, `${APP_EVENTS.HANDLE_UPLOAD_RESUME} ${APP_EVENTS.DELETE_MESSAGE}`, () =>
        this.handleUploadResume(),
      )
      .listenTo(channel('socket-channel'), APP_EVENTS.SOCKET_CONNECT, this.handleLineBack)
      .listenTo(connectivityChecker.events, 'up', this.handleLineBack);
    // Registered outside `listener`, so `stopListening` has to remove it separately, with the same
    // function.
    window.addEventListener('online', this.handleLineBack);
    // Claims the place in the order before any byte moves, so that a quicker file behind this one
    // waits for it.
    this.order.goOn(this);
    this.uploadFile(this.content);
    this.handleSendNotification(COMMAND_ENUM.start);
    unsentMessages.keep({ socket, local: { ...local, ...UPLOADING, file: this.record } }, this, isSentNow);
  }

  private uploadFile(content: File): void {
    this.upload = UploadService.sendTus(content, {
      onProgress: (percent) => this.handleProgress(percent),
      onSuccess: (address) => this.sendPreview(address),
      // No status means that the file could not be read, which a kept copy may cure. Status 0, no
      // answer, is a failure like the rest.
      onError: (failure) => (failure.status === undefined ? this.uploadCopy(content) : this.handleFailure(failure)),
    });
  }

  /** A long file may be saved anew while it goes up. The one that was picked has been kept for a restart. */
  private async uploadCopy(unreadable: File): Promise<void> {
    const { localID, roomID } = this.message.socket;
    const kept = (await keptFiles.read()).find(({ message }) => message.socket.localID === localID);
    // A copy is tried just once: when the copy itself turns out unreadable, `unreadable` is no
    // longer `content`, and the failure stands.
    const copy = unreadable === this.content ? await kept?.open().catch(() => undefined) : undefined;
    // The upload may have been paused or ended during the reads above.
    if (this.stage !== 'running') return;
    if (copy && (await isReadable(copy.content))) {
      this.uploadFile(copy.content);
      return;
    }
    this.handleFailure({});
    if (!this.comeBack) return;
    this.comeBack();
    eventBus.trigger(APP_EVENTS.DELETE_MESSAGE, { messageID: localID, roomID });
  }

  repeat(): void {
    if (this.stage !== 'offline' && this.stage !== 'failed') return;
    unsentMessages.change(this.message.socket.localID, UPLOADING);
    this.run();
  }

  end(): void {
    this.stop('ended');
    this.stopListening();
    revokeLocalAddresses(this.record);
  }

  private handleUploadPause(): void {
    if (this.stage === 'running') this.stop('paused');
  }

  private handleUploadResume(): void {
    if (this.stage === 'paused') this.run();
  }

  private readonly handleLineBack = (): void => {
    // Starts at once instead of sitting out the rest of the retry delay, and goes on from the
    // server's offset.
    if (this.stage === 'offline') this.repeat();
    else if (this.upload?.isRetrying) this.upload.start();
  };

  private run(): void {
    this.stage = 'running';
    this.order.goOn(this);
    this.upload?.start();
    this.handleSendNotification(COMMAND_ENUM.start);
  }

  /**
   * The notice depends on the old stage, so it goes out before the new one is set, and a second
   * stop sends none. Aborting also silences the upload's later callbacks.
   */
  private stop(stage: Stage): void {
    if (this.stage === 'running') this.handleSendNotification(COMMAND_ENUM.stop);
    this.stage = stage;
    this.order.stop(this);
    this.upload?.abort();
  }

  private stopListening(): void {
    this.listener.stopListening();
    window.removeEventListener('online', this.handleLineBack);
  }

  private handleProgress(exactPercent: number): void {
    // Comes before the check for an unchanged percentage: bytes that do not move the number still
    // renew the order's patience.
    this.order.goOn(this);
    // 99.7 rounds to 100 but is shown as 99, since 100 is kept for the finished message in
    // `finish`.
    const percent = Math.min(99, Math.round(exactPercent));
    if (percent === this.percent) return;
    this.percent = percent;
    const { localID } = this.message.socket;
    unsentMessages.change(localID, { fileUploadProgress: percent }, APP_EVENTS.UPDATE_PREVIEW_MESSAGE);
  }

  private sendPreview(address: string): void {
    const preview = reducedPictureOf(this.record);
    if (preview) {
      this.upload = UploadService.sendTus(preview.file, {
        // `address` stays in this closure, so the file's address survives a pause or a repeat of
        // the preview's upload.
        onSuccess: (previewAddress) => this.finish(toStoredFile(this.record, address, previewAddress)),
        onError: (failure) => this.handleFailure(failure),
      });
    } else {
      this.finish(toStoredFile(this.record, address));
    }
  }

  private finish(file: FileRecord): void {
    const { message, options } = this;
    const { socket, local } = message;
    // Runs when the queue calls it, not now, hence the fresh look at the stage. Returning nothing
    // leaves the message unsent.
    const complete = () => {
      // A paused one gets here again when it goes on.
      if (this.stage !== 'running') return undefined;
      this.stop('done');
      this.stopListening();
      const arrived = { file, isFailed: false, fileUploadProgress: 100 };
      return { message: { socket: { ...socket, file }, local: { ...local, ...arrived } }, options };
    };
    // The order calls this at once or after the files ahead have left, stopped or used up its
    // patience.
    this.order.leave(this, () => unsentMessages.sendInTurn(socket.localID, complete));
  }

  private handleFailure(error: UploadFailure): void {
    // Status 0 gives "offline", which resumes by itself. A 500 that outlasted the retries, or a
    // missing status, gives "failed" and waits for `repeat`.
    const isOffline = error.status === 0;
    this.stop(isOffline ? 'offline' : 'failed');
    unsentMessages.change(this.message.socket.localID, { ...STOPPED, error }, APP_EVENTS.NEW_LOCAL_MESSAGE);
    if (isOffline) showUploadAlert('offline');
    else if (error.status === undefined) showUploadAlert('changed');
    if (!isOffline)
      log.error(`An upload has failed: ${error.status ? `status ${error.status}` : 'its file cannot be read'}`);
  }

  /** One after the other: a "stop" that overtook its "start" would leave the others a sender who never ends. */
  private handleSendNotification(command: string): void {
    const mimeType = this.record.file?.mimeType ?? '';
    // Matches by substring: "video/quicktime" contains "video" and gives SEND_VIDEO, while
    // "application/pdf" matches no key and falls back to SEND_FILE.
    const action = Object.entries(ACTIONS).find(([kind]) => mimeType.includes(kind))?.[1] ?? TYPING_STATE.SEND_FILE;
    const { roomID = '' } = this.message.socket;
    this.lastNotice = this.lastNotice.then(() => UploadService.sendNotification(roomID, { action, command }));
  }
}
