export { type AuthApiService, endsSession } from './AuthApiService';
export { BaseApiService, type DataCallback, type Outcome } from './BaseApiService';
export { changeOwnUser } from './changeOwnUser';
export { Endpoint } from './Endpoint';
export { RefreshError } from './RefreshError';
export type { RequestHandle } from './RequestHandle';
export {
  type Envelope,
  type ErrorCallback,
  isUnanswered,
  OUTDATED,
  type RequestFailure,
  type RequestRecord,
  UNTIL_ANSWERED,
  wasAborted,
} from './requests';
export { safePath } from './safePath';
export { sendForm, tellRefusal } from './sendForm';
export { BaseCollection, BaseModel, TypingUsersCollection } from './serverBacked';
export { CLIENT_ERROR, REQUEST_TIMEOUT_MS } from './statuses';
export { tokenHeaders } from './TokenInterceptor';
export { type LinkRecord, userApiService } from './userApiService';
export { type WebApiHolder, webApiHolder } from './webApiHolder';
