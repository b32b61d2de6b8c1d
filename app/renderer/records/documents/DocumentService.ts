import { cleanupQueryParams } from '../../connection/query';
import {
  BaseApiService,
  type DataCallback,
  type ErrorCallback,
  type Outcome,
  webApiHolder,
} from '../../connection/rest';
import { loginUserManager } from '../../connection/session';
import type { SuiteSettings } from '../../core/app-state';
import { config } from '../../core/config';
import { httpType } from '../../core/consts';
import type { NerloDocumentDto } from './schemas';

/** By `id` a document opens for the signed-in user, by a link's `uid` through that link. */
interface DocumentReference {
  id?: string | number | null;
  uid?: string | null;
}

interface DocumentAddress {
  url?: string;
}

type Made = Outcome<NerloDocumentDto>;

const ROOT = config.APIDocumentServiceEndpoint;
const SETTINGS_PATH = '/settings';

function queryOf(values: Record<string, string | number | null | undefined>): string {
  return Object.entries(cleanupQueryParams(values))
    .map(([name, value]) => `${name}=${encodeURIComponent(String(value))}`)
    .join('&');
}

function referenceQuery({ id, uid }: DocumentReference): string {
  return queryOf({ id }) || queryOf({ uid });
}

/** Everywhere here `chatId` is the chat's `roomID`. */
class DocumentApiService extends BaseApiService {
  /** The server refuses a name that is free. Every failure counts as that, also the caller's own abort. */
  checkExistenceDocument(
    { documentName, type }: { documentName: string; type?: string },
    onExists?: DataCallback,
    onFree?: ErrorCallback,
  ) {
    const request = this.getRequest(`/exists?${queryOf({ documentName, type })}`, onExists, onFree, ROOT);
    // Replayed when the network is back, a lost check would make its caller create the document after all.
    request.catch(() => request.abort());
    return request;
  }

  getSettings(success?: DataCallback<SuiteSettings>, error?: ErrorCallback) {
    return this.getRequest(SETTINGS_PATH, success, error, ROOT);
  }

  /** For who will ask for them once more is known. */
  readSettingsAhead(): void {
    webApiHolder.requireClient().readAhead(SETTINGS_PATH, ROOT);
  }

  /** The address of the document's folder in the cloud storage. */
  getDocumentLocationUrl(id: string | number, success?: DataCallback<DocumentAddress>, error?: ErrorCallback) {
    return this.getRequest(`/view/location/url?${queryOf({ id })}`, success, error, ROOT);
  }

  /** Awaited, it gives what `success` gets, not the envelope. */
  getDocumentUrl(reference: DocumentReference, success?: DataCallback<DocumentAddress>, error?: ErrorCallback) {
    let address: DocumentAddress = {};
    const take = (answered: DocumentAddress) => {
      address = answered;
      success?.(answered);
    };
    const request = this.getRequest(`/view/url?${referenceQuery(reference)}`, take, error, ROOT);
    const outcome = request.then(() => address);
    // A caller that uses the callbacks never looks at the promise.
    outcome.catch(() => {});
    return Object.assign(outcome, { abort: () => request.abort() });
  }

  getDocumentUrlForRedirect(reference: DocumentReference): string | undefined {
    const query = referenceQuery(reference);
    return query ? `${loginUserManager.getServer()}${ROOT}/view/redirect?${query}` : undefined;
  }

  createDocument({ name, type, chatId }: { name: string; type: string; chatId: string }, ...outcome: Made) {
    return this.make('/create', { name, type, chatId }, outcome);
  }

  uploadDocument({ file, name, chatId }: { file: Blob; name: string; chatId: string }, ...[success, error]: Made) {
    const form = new FormData();
    form.append('file', file, name);
    form.append('chatId', chatId);
    return this.postFormDataRequest('/upload', form, success, error, undefined, ROOT);
  }

  /** `file` is the name under which the server keeps a chat's file. */
  convertDocument({ file, chatId, fileName }: { file: string; chatId: string; fileName: string }, ...outcome: Made) {
    return this.make(`/upload/convert?${queryOf({ file, chatId, fileName })}`, {}, outcome);
  }

  deleteDocument(ids?: readonly (string | number)[] | null, ...[success, error]: Outcome) {
    if (!ids?.length) return undefined;
    return this.deleteRequest(`/?ids=${ids.map(encodeURIComponent).join(',')}`, success, error, ROOT);
  }

  /** The suite may take minutes, and giving up would not stop it. */
  private make(url: string, data: object, [success, error]: Made) {
    return this.send({ type: httpType.POST, url, data, error, service: ROOT, hasTimeLimit: false }, success);
  }
}

export const DocumentService = new DocumentApiService();
