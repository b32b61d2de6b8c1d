import { BaseApiService, type DataCallback, type ErrorCallback } from '../../connection/rest';
import type { SuiteSettings } from '../../core/app-state';
import { config } from '../../core/config';

class DocumentApiService extends BaseApiService {
  getSettings(success?: DataCallback<SuiteSettings>, error?: ErrorCallback) {
    return this.getRequest('/settings', success, error, config.APIDocumentServiceEndpoint);
  }

  /** The address of the document's folder in the cloud storage. */
  getDocumentLocationUrl(id: string | number, success?: DataCallback<{ url?: string }>, error?: ErrorCallback) {
    const path = `/view/location/url?id=${encodeURIComponent(id)}`;
    return this.getRequest(path, success, error, config.APIDocumentServiceEndpoint);
  }
}

export const DocumentService = new DocumentApiService();
