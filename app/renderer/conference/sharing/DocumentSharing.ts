import { loginUserManager } from '../../connection/session';
import { showAlert } from '../../core/alerts';
import { DEMONSTRATION_ACTION_STATE } from '../../core/consts';
import { readLinkOf } from '../../documents';
import { DocumentService } from '../../records/documents';
import type { CallWindow } from '../window/CallWindow';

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

/** A document of the office suite that somebody shows in the call. */
export class DocumentSharing {
  private shared?: DocumentSharingEvent;

  constructor(private readonly callWindow: CallWindow) {}

  handleSharingStart(event: DocumentSharingEvent): void {
    if (!this.concernsCall(event)) return;
    this.shared = event;
    this.handleParticipantDocumentSharingChange(DEMONSTRATION_ACTION_STATE.OPEN, event);
    this.callWindow.toggleMosaicVideo(false);
    this.showSharedDocument();
  }

  handleSharingStop(event: DocumentSharingEvent): void {
    if (!this.concernsCall(event)) return;
    this.handleParticipantDocumentSharingChange(DEMONSTRATION_ACTION_STATE.CLOSE, event);
    if (event.docSharingId === this.shared?.docSharingId) this.stopNerloDocumentShare();
  }

  /** A document needs the full page. One that was shared before the window got there is shown then. */
  showSharedDocument(): void {
    const { nerloDocument } = this.shared ?? {};
    if (nerloDocument && this.callWindow.$('.js-nerloDocument-container').is(':empty')) {
      this.handleOpenNerloDocument({ nerloDocument });
    }
  }

  handleOpenNerloDocument({ nerloDocument }: { nerloDocument: SharedDocument }): void {
    if (!this.callWindow.state.get('fullScreen')) return;
    const link = readLinkOf(nerloDocument);
    const address = link && DocumentService.getDocumentUrlForRedirect({ uid: link.id });
    if (!address) {
      showAlert('document-open-error', 'document-no-access');
      return;
    }
    const frame = Object.assign(document.createElement('iframe'), {
      className: 'conference-window__document-frame',
      title: nerloDocument.name ?? '',
      allow: FRAME_POLICY,
      src: address,
    });
    this.callWindow.$('.js-nerloDocument-container').empty().append(frame).prop('hidden', false);
    this.markStage(true);
  }

  stopNerloDocumentShare(): void {
    this.shared = undefined;
    this.callWindow.state.set({ docSharingId: null });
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
