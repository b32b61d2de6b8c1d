export {
  apiClientFactory,
  privateApiClient,
  privateV2ApiClient,
  privateV2ApiClientDefault,
  publicApiClient,
} from './clients';
export { requestContract, responseContract } from './contracts';
export { ApiValidationError, ForbiddenError } from './errors';
