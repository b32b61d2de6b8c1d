/*
 * Runs one document from its name to its outcome inside a modal that belongs to somebody else. A
 * step and a state together decide what is shown; changing the step redraws the rows, sends titles
 * and buttons to the modal over a channel, and moves the focus. Entering the loading step checks
 * the name first and then hands a request object to the message sender, whose result comes back
 * over the event bus with that same object. For a call the path goes on: the sent message is
 * recognised, its echo awaited, and the document then shared over the socket.
 */
import { FieldComponent, FieldModel } from '../../components/controls/field';
import { takeFocus } from '../../components/focus';
import type { ConfirmModalChanges } from '../../components/popup';
import { BaseView, View } from '../../components/view';
import { OUTDATED, type RequestFailure, type RequestHandle } from '../../connection/rest';
import { socketIOManager } from '../../connection/socket';
import { APP_EVENTS, channel, eventBus } from '../../core/bus';
import { config } from '../../core/config';
import {
  CREATE_DOCUMENT_STATE,
  CREATE_DOCUMENT_STEPS,
  NERLODOCUMENT_OPENING_MODE,
  NERLODOCUMENT_TYPES,
} from '../../core/consts';
import { type DocumentKind, formatFullDate, getDocFormatForNerloDocument } from '../../core/helpers';
import { Event } from '../../core/mvc';
import { DocumentMessageSender, type OutgoingMessage } from '../../message-actions';
import { DocumentService } from '../../records/documents';
import type { MessageAttributes, MessageDocument, MessageModel } from '../../records/messages';
import template from './DocumentCreationView.hbs';
import { documentTexts } from './documentTexts';
import { type CreationState, type CreationStep, getMessageStep, KIND_WORDS } from './stepTexts';
import './DocumentCreationView.css';

const { CREATE, UPLOAD, OPENING } = CREATE_DOCUMENT_STATE;
const { DEFAULT, LOAD, CREATED } = CREATE_DOCUMENT_STEPS;
const PROXY_ASKS_FOR_LOGIN = 407;

interface ChatFile {
  name: string;
  /** The name under which the server stores it. */
  path: string;
  type: string;
}

export interface DocumentCreationOptions {
  state?: CreationState;
  type?: DocumentKind;
  /** The picked file to upload, or the chat's file to convert. */
  file?: File | ChatFile;
  chatName?: string;
  /** The chat's `roomID`. */
  chatId: string;
  conferenceId?: string;
  replyMessageModel?: MessageModel;
}

/** Creates, uploads or converts one document. It lives in the confirmation modal, whose title and buttons it sets. */
@View({ className: 'document-creation' })
export class DocumentCreationView extends BaseView<undefined, DocumentCreationOptions> {
  /**
   * `declare` emits no field, so whatever a base constructor has already set through `initialize`
   * is not reset to undefined.
   */
  declare private state: CreationState;
  declare private type: DocumentKind;
  declare private curStep?: CreationStep;
  declare private failure?: RequestFailure;
  declare private documentName: string;
  declare private fieldNameEl: FieldComponent;
  /** By this the dialog knows its own outcome: a conversion from an earlier dialog may end at any time. */
  declare private request?: object;
  /**
   * Set only once the name has proved free; during the name check there is nothing here to abort.
   */
  declare private fetchXhr?: RequestHandle;
  declare private createdDocument?: MessageDocument;
  /**
   * Filled from the sending of the message until its echo arrives, and empty at all other times.
   */
  declare private newMessageId?: string;
  declare private isAborted?: boolean;
  declare private isRemoved?: boolean;

  initialize(): void {
    const { state = CREATE, type, file } = this.options;
    this.state = state;
    // An upload or conversion has no given type, so it is derived from the file's MIME type, with
    // text as the last resort.
    this.type = type ?? getDocFormatForNerloDocument(file?.type) ?? NERLODOCUMENT_TYPES.TEXT;
    this.documentName = '';
    this.listenTo(eventBus, {
      [APP_EVENTS.NERLODOCUMENT_CREATED]: this.handleCreated,
      [APP_EVENTS.NERLODOCUMENT_CREATING_FAILED]: this.handleFailed,
      [APP_EVENTS.OPENING_NERLODOCUMENT_IN_CONFERENCE]: this.handleSentToConference,
      [APP_EVENTS.NEW_MESSAGE]: this.shareInConference,
    });
  }

  /** The modal renders its content again whenever it renders itself; the work begins only once. */
  render(): this {
    // An undefined step means that nothing has begun. Without this check a second rendering would
    // replace the name field and start an upload twice.
    if (this.curStep !== undefined) return this.showStep();
    this.$el.html(template());
    this.renderFileNameField();
    // Only creation waits for a name; an upload or conversion starts at once and shows the field
    // only if its name is taken.
    this.handleStateChanged(this.state === CREATE ? DEFAULT : LOAD);
    return this;
  }

  handleSubmit(): void {
    // Pressing again at a later step does nothing, so one dialog cannot start the same work twice.
    if (this.curStep === DEFAULT) this.handleStateChanged(LOAD);
  }

  /** The modal hears Enter only once, and a taken name needs a second one. */
  @Event('keydown .js-field')
  handleKey({ originalEvent: event }: JQuery.KeyDownEvent): void {
    // An Enter that ends an input method's composition belongs to the text and must not submit it.
    if (event?.key !== 'Enter' || event.isComposing) return;
    event.preventDefault();
    event.stopPropagation();
    this.handleSubmit();
  }

  /**
   * The modal calls this for its cancel button at every step. The flag covers the time of the name
   * check, when no handle exists yet; the handle covers the work after it.
   */
  abortCreating(): void {
    this.isAborted = true;
    this.fetchXhr?.abort();
  }

  remove(options?: unknown): this {
    this.isRemoved = true;
    return super.remove(options);
  }

  /**
   * Takes the time anew on each call, so the name finally used may be a little later than the one
   * shown in the field's description.
   */
  private generateDefaultDocumentName(): string {
    const kindName = documentTexts().t(`nerlodocument-${KIND_WORDS[this.type]}`);
    return `${kindName}_${formatFullDate(Date.now(), 'LL_LTS')}`;
  }

  private renderFileNameField(): void {
    const { t } = documentTexts();
    const model = new FieldModel({
      name: 'document-name',
      autocomplete: 'off',
      value: this.state === UPLOAD ? this.options.file?.name.split('.')[0] : '',
      placeholder: t(`nerlodocument-new-${KIND_WORDS[this.type]}`),
      description: t('nerlodocument-by-default', { documentName: this.generateDefaultDocumentName() }),
      fillByDefault: () => this.generateDefaultDocumentName(),
    });
    this.fieldNameEl = new FieldComponent({ model });
    this.registerSubview('name', this.fieldNameEl);
    this.renderSubview('name');
  }

  /**
   * The order counts: `beginWork` settles `documentName`, which `showStep` then puts into the
   * text. The opening state also shows the loading step, but its document already exists, so no
   * work may begin.
   */
  private handleStateChanged(step: CreationStep, failure?: RequestFailure): void {
    this.curStep = step;
    this.failure = failure;
    if (step === LOAD && this.state !== OPENING) this.beginWork();
    this.showStep();
  }

  /**
   * Draws everything from the stored fields and changes none of them, so it can be repeated
   * whenever the modal renders again.
   */
  private showStep(): this {
    const { state, curStep: step = DEFAULT, type, documentName, failure } = this;
    const { chatName } = this.options;
    const { message = '', ...texts } = getMessageStep({ state, step, type, documentName, chatName, failure });
    const cancelBtn = step === CREATED ? documentTexts().t('nerlodocument-close-button') : undefined;
    this.$('.js-name-row').prop('hidden', step !== DEFAULT);
    this.$('.js-status-row').prop('hidden', step === DEFAULT);
    this.$('.js-loader').prop('hidden', step !== LOAD);
    this.$('.js-status').text(message);
    this.changeContainerData({ ...texts, cancelBtn, isSubmitsHidden: step !== DEFAULT });
    this.placeFocus();
    return this;
  }

  /** What held the focus has just been hidden. Not Cancel while the work runs: a second Enter would abort it. */
  private placeFocus(): void {
    const $modal = this.$el.closest('[aria-modal]');
    // An empty string sets the attribute and null removes it, so the button is marked for focus
    // only at the last step.
    const $close = $modal.find('.js-cancel-btn').attr('data-autofocus', this.curStep === CREATED ? '' : null);
    if (this.curStep === DEFAULT) takeFocus(this.$('.js-field')[0]);
    else takeFocus((this.curStep === CREATED ? $close : $modal)[0]);
  }

  private changeContainerData(changes: ConfirmModalChanges): void {
    channel('app-channel').trigger(APP_EVENTS.APP_CONFIRM_MODAL_CHANGE, changes);
  }

  private beginWork(): void {
    this.documentName = this.fieldNameEl.getFieldValue() || this.generateDefaultDocumentName();
    // Writing the name back lets the user see and edit exactly what was checked, even when it was
    // the default one.
    this.fieldNameEl.setFieldValue(this.documentName);
    const { file } = this.options;
    // The kind of `file` selects the work: none means create, a browser `File` means upload, and a
    // plain object means convert.
    if (!file) this.createDocument();
    else if (file instanceof File) this.uploadDocument(file);
    else this.convertDocument(file);
  }

  private createDocument(): void {
    const { type, documentName } = this;
    const { chatId, conferenceId } = this.options;
    const request = { name: documentName, type, chatId };
    this.whenNameIsFree({ documentName, type }, request, () =>
      DocumentMessageSender.createDocument(request, conferenceId),
    );
  }

  private uploadDocument(file: File): void {
    const { chatId, conferenceId } = this.options;
    // The shown `documentName` stays without the added extension, while the server gets the full
    // name. A conversion shows the full one.
    const request = { file, name: withExtensionOf(file, this.documentName), chatId };
    this.whenNameIsFree({ documentName: request.name }, request, () =>
      DocumentMessageSender.uploadDocument(request, conferenceId),
    );
  }

  private convertDocument(file: ChatFile): void {
    const { chatId, conferenceId, replyMessageModel } = this.options;
    const root = config.WebdavEndpoint;
    this.documentName = withExtensionOf(file, this.documentName);
    // The service gets the path relative to the storage root: with a root of `/dav/`,
    // `/dav/files/report` becomes `files/report`. Other paths pass unchanged.
    const path = file.path.startsWith(root) ? file.path.slice(root.length) : file.path;
    const request = { file: path, fileName: this.documentName, chatId };
    this.whenNameIsFree({ documentName: request.fileName }, request, () =>
      DocumentMessageSender.convertDocument(request, replyMessageModel, conferenceId),
    );
  }

  /**
   * The first callback means that a document of this name was found, so the way on is through the
   * second one. Each attempt stores its own request object, which makes results of earlier
   * attempts foreign.
   */
  private whenNameIsFree(name: { documentName: string; type?: string }, request: object, start: () => RequestHandle) {
    this.request = request;
    DocumentService.checkExistenceDocument(
      name,
      () => this.handleNameTaken(),
      (failure) => {
        // An answer from before a sign-out must not start the work in the next user's name.
        if (!this.isAborted && failure !== OUTDATED) this.fetchXhr = start();
      },
    );
  }

  private handleNameTaken(): void {
    // By now the modal may show something else.
    if (this.isRemoved) return;
    this.fieldNameEl.toggleError(documentTexts().t(`nerlodocument-${KIND_WORDS[this.type]}-name-exists`));
    // Back at the first step, the dialog accepts a submit again, and the next attempt checks the
    // new name from the start.
    this.handleStateChanged(DEFAULT);
  }

  private handleCreated(request: object, record: MessageDocument): void {
    // Compared by identity: the sender has to hand back the very object it was given, since an
    // equal copy would be ignored.
    if (request !== this.request) return;
    // Closing the finished dialog also calls `abortCreating`, which must find no request left to
    // abort.
    this.fetchXhr = undefined;
    this.createdDocument = record;
    this.handleStateChanged(CREATED);
  }

  private handleFailed(failure: RequestFailure, request: object): void {
    if (request !== this.request) return;
    this.fetchXhr = undefined;
    if (failure.status === PROXY_ASKS_FOR_LOGIN) this.remove();
    else this.handleStateChanged(CREATED, failure);
  }

  private handleSentToConference({ localID, nerloDocument }: OutgoingMessage['socket']): void {
    // A sent message is matched by its document, so this works only after `handleCreated` has
    // stored the record.
    if (!this.createdDocument || nerloDocument?.id !== this.createdDocument.id) return;
    this.newMessageId = localID;
    this.state = OPENING;
    this.handleStateChanged(LOAD);
  }

  private shareInConference({ localID, _id: messageId }: MessageAttributes): void {
    // `localID` is known before the server assigns `_id`, and it ties the echo to the message sent
    // from here. The first check keeps out messages without a `localID` while nothing is awaited.
    if (!this.newMessageId || localID !== this.newMessageId) return;
    // A message that was sent again is echoed again.
    this.newMessageId = undefined;
    const { conferenceId } = this.options;
    socketIOManager.emit('conference_doc_sharing_start', {
      conferenceId,
      messageId,
      mode: NERLODOCUMENT_OPENING_MODE.READ,
    });
  }
}

/**
 * Uses the part from the last dot on: "report" with "report.final.docx" gives "report.docx". With
 * no dot in the file's name the extension is empty, which every name includes, so the name is
 * returned as it is.
 */
function withExtensionOf(file: { name: string }, name: string): string {
  const extension = /\.[^.]+$/.exec(file.name)?.[0] ?? '';
  return name.includes(extension) ? name : name + extension;
}
