import type { ConferenceMemberModel, Participant } from '../../call-engine';
import { loginUserManager } from '../../connection/session';
import { tell } from '../../core/alerts';
import { APP_EVENTS, channel } from '../../core/bus';
import { DEMONSTRATION_ACTION_STATE } from '../../core/consts';
import { readLinkOf } from '../../documents';
import { DocumentService } from '../../records/documents';
import { route } from '../../records/living';
import { placementTexts } from '../tools/placementTexts';
import type { CallWindow } from '../window/CallWindow';
import documentHintTemplate from './documentHintTemplate.hbs';
import './documentHint.css';

type SharedDocument = NonNullable<Parameters<typeof readLinkOf>[0]>;

export interface DocumentSharingEvent {
  callId?: string;
  conferenceId?: string;
  userId?: string;
  veskoUserId?: string;
  docSharingId?: string;
  nerloDocument?: SharedDocument;
  mode?: string;
}

/** The page is somebody else's: it gets nothing of the call. */
const FRAME_POLICY = "camera 'none'; microphone 'none'; display-capture 'none'";

/**
 * The documents of the office suite that people show in the call. The latest comes on the stage, until a screen is shared or
 * the user wants to see something else.
 */
export class DocumentSharing {
  private running: DocumentSharingEvent[] = [];
  private laterScreens: Participant[] = [];

  /** From the beginning: who comes late may be told of a document before the window stands, or its owner is known. */
  private readonly stops = [
    route(channel('socket-channel'), {
      [APP_EVENTS.NERLODOCUMENT_SHARING_START]: (event) => this.handleSharingStart(event),
      [APP_EVENTS.NERLODOCUMENT_SHARING_STOP]: (event) => this.handleSharingStop(event),
      [APP_EVENTS.SOCKET_RECONNECT]: () => this.catchUp(),
      [APP_EVENTS.SOCKET_BEGINS_TO_HEAR]: () => this.catchUp(),
    }),
    route(this.callWindow.model.members, {
      add: ({ id }: ConferenceMemberModel) => {
        const event = this.running.findLast(({ veskoUserId }) => veskoUserId === id);
        if (event) this.handleParticipantDocumentSharingChange(DEMONSTRATION_ACTION_STATE.OPEN, event);
      },
    }),
  ];

  constructor(private readonly callWindow: CallWindow) {}

  end(): void {
    for (const stop of this.stops) stop();
  }

  /** Who begins to share a screen wants it to be seen. The documents come back after it. */
  followScreens(before: Participant[], now: Participant[]): void {
    const hadLater = this.laterScreens.length > 0;
    this.laterScreens = now.filter((each) => this.laterScreens.includes(each) || !before.includes(each));
    if (now.some((each) => !before.includes(each))) this.putOnStage(null);
    else if (hadLater && !this.callWindow.state.get('stageDocument')) this.putOnStage(this.latest);
  }

  /** A document needs the full page. In a smaller window its name leads there. */
  showSharedDocument(): void {
    const { stageDocument, fullScreen } = this.callWindow.state.attributes;
    const shown = this.running.find(({ docSharingId }) => docSharingId === stageDocument);
    if (!shown) this.stopNerloDocumentShare();
    else if (fullScreen) this.handleOpenNerloDocument(shown);
    else this.showHint(shown);
  }

  /** None while a later screen is shared. */
  private get latest(): string | undefined {
    if (this.laterScreens.length > 0) return undefined;
    return this.running.findLast(({ nerloDocument }) => nerloDocument)?.docSharingId;
  }

  private putOnStage(docSharingId: string | null | undefined): void {
    this.callWindow.state.set({ stageDocument: docSharingId ?? null });
  }

  private handleSharingStart(event: DocumentSharingEvent): void {
    // After a broken line it is told again.
    const isKnown = this.running.some(({ docSharingId }) => docSharingId === event.docSharingId);
    if (isKnown || !this.concernsCall(event)) return;
    this.running.push({ ...event });
    this.laterScreens = [];
    // Whoever shows a document goes on working in it.
    if (event.userId === loginUserManager.getUserId()) this.callWindow.onFullScreen();
    this.handleParticipantDocumentSharingChange(DEMONSTRATION_ACTION_STATE.OPEN, event);
    this.callWindow.toggleMosaicVideo(false);
    this.putOnStage(this.latest);
  }

  private handleSharingStop(event: DocumentSharingEvent): void {
    if (!this.concernsCall(event)) return;
    this.running = this.running.filter(({ docSharingId }) => docSharingId !== event.docSharingId);
    // The end of an earlier one may be noticed only after the next has begun.
    const next = this.running.findLast(({ userId }) => userId === event.userId);
    if (next) this.handleParticipantDocumentSharingChange(DEMONSTRATION_ACTION_STATE.OPEN, next);
    else this.handleParticipantDocumentSharingChange(DEMONSTRATION_ACTION_STATE.CLOSE, event);
    if (this.callWindow.state.get('stageDocument') === event.docSharingId) this.putOnStage(this.latest);
  }

  /** While the socket was down, an end went unheard. A server that lists no documents leaves the question open. */
  private catchUp(): void {
    const roster = this.callWindow.model.conferenceParticipants;
    const before = [...this.running];
    const dropEnded = () => {
      for (const event of before) {
        const listed = roster.getUser(event.userId ?? '')?.get('docSharingId');
        if (listed !== undefined && listed !== event.docSharingId) this.handleSharingStop(event);
      }
    };
    if (before.length > 0) roster.fetch({ success: dropEnded });
  }

  private handleOpenNerloDocument(event: DocumentSharingEvent): void {
    const { nerloDocument } = event;
    const link = readLinkOf(nerloDocument);
    const address = link && DocumentService.getDocumentUrlForRedirect({ uid: link.id });
    if (!address) {
      // Said once, also when it is told again. Whatever else is shown stays.
      event.nerloDocument = undefined;
      tell('document-open-error', 'document-no-access');
      this.putOnStage(this.latest);
      return;
    }
    const $place = this.callWindow.$('.js-nerloDocument-container');
    if ($place.find('iframe').prop('src') === address) return;
    const frame = Object.assign(document.createElement('iframe'), {
      className: 'conference-window__document-frame',
      title: nerloDocument?.name ?? '',
      allow: FRAME_POLICY,
      src: address,
    });
    $place.empty().append(frame).prop('hidden', false);
    this.markStage(true);
    // A click on the document never reaches the window, so it could not bring the tools back.
    this.callWindow.toggleConferenceTools();
  }

  private showHint({ nerloDocument }: DocumentSharingEvent): void {
    this.stopNerloDocumentShare();
    this.callWindow
      .$('.js-nerloDocument-container')
      .html(documentHintTemplate({ name: nerloDocument?.name, action: placementTexts().t('expand') }))
      .prop('hidden', false)
      .children()
      .on('click', () => this.callWindow.onFullScreen());
  }

  private stopNerloDocumentShare(): void {
    this.callWindow.$('.js-nerloDocument-container').empty().prop('hidden', true);
    this.markStage(false);
  }

  private handleParticipantDocumentSharingChange(state: 'open' | 'close', event: DocumentSharingEvent): void {
    const { model } = this.callWindow;
    const isOpen = state === DEMONSTRATION_ACTION_STATE.OPEN;
    if (event.userId === loginUserManager.getUserId()) {
      this.callWindow.state.set({ docSharingId: isOpen ? event.docSharingId : null });
    }
    model.onParticipantDocumentSharingChange(state, event);
    model.conferenceParticipants.onParticipantDocumentSharingChange(state, event);
  }

  private concernsCall({ callId, conferenceId }: DocumentSharingEvent): boolean {
    return (callId ?? conferenceId) === this.callWindow.state.get('confId');
  }

  private markStage(isShown: boolean): void {
    this.callWindow.$('.conference-window__container').toggleClass('conference-window__container--document', isShown);
  }
}
