export type { AuthApiService, RefreshAnswer } from './AuthApiService';
export { BaseApiService, type DataCallback, type Outcome } from './BaseApiService';
export { Endpoint } from './Endpoint';
export { RefreshError } from './RefreshError';
export type { RequestHandle } from './RequestHandle';
export {
  type Envelope,
  type ErrorCallback,
  OUTDATED,
  type RequestFailure,
  type RequestRecord,
  wasAborted,
} from './requests';
export { safePath } from './safePath';
export { BaseCollection, BaseModel, TypingUsersCollection } from './serverBacked';
export { CLIENT_ERROR, HTTP_CODES_FAMILY, REQUEST_TIMEOUT_MS } from './statuses';
export { tokenHeaders } from './TokenInterceptor';
export { type LinkRecord, type SignLinkBody, userApiService } from './userApiService';
export type { WebApi, WebApiOptions } from './WebApi';
export { type WebApiHolder, webApiHolder } from './webApiHolder';
