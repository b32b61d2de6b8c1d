/*
 * Lets the host ask for document settings and wait until a page submits them. Two events on a
 * private emitter link the sides: a request wakes the listeners, and a submission resolves the
 * waiting promises.
 */
import { EventEmitter } from 'node:events';
import type { Off } from '../../../runtime/api';
import { buildSettings } from '../../../shared/buildSettings';
import type { DocumentSettingsDto } from '../../../shared/records';
import { RpcError } from '../../../shared/rpc';
import { injectable } from '../container';

const REQUEST = 'REQUEST_DOCUMENT_SETTINGS';
const RESPONSE = 'RESPONSE_DOCUMENT_SETTINGS';

/** Where the host's need of the document settings meets the page that has them. One submission answers all who wait. */
@injectable()
export class DocumentSettingsCaller {
  /**
   * Zero lifts the limit of ten listeners, past which Node warns, as each waiting request adds
   * one.
   */
  private readonly events = new EventEmitter().setMaxListeners(0);

  request(): Promise<DocumentSettingsDto> {
    return new Promise((resolve, reject) => {
      if (this.events.listenerCount(REQUEST) === 0) {
        // Thrown inside the promise's executor, so the caller gets a rejection.
        throw new RpcError('PRECONDITION_FAILED', 'No active subcribers for documentSettings');
      }
      const onResponse = (settings: DocumentSettingsDto) => {
        clearTimeout(limit);
        resolve(settings);
      };
      const limit = setTimeout(() => {
        this.events.off(RESPONSE, onResponse);
        reject(new RpcError('TIMEOUT', 'No page submitted documentSettings in time'));
      }, buildSettings.pageAnswerLimitMs);
      // Must precede the emit, which runs listeners synchronously: one that submits at once would
      // otherwise go unheard.
      this.events.once(RESPONSE, onResponse);
      this.events.emit(REQUEST);
    });
  }

  submit(settings: DocumentSettingsDto): { success: true } {
    this.events.emit(RESPONSE, settings);
    return { success: true };
  }

  onRequest(listener: () => void): Off {
    this.events.on(REQUEST, listener);
    return () => this.events.off(REQUEST, listener);
  }
}
