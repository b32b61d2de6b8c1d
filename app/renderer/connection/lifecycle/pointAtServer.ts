import { config, setServerAddress } from '../../core/config';
import { log } from '../../core/logging';
import { webApiHolder } from '../rest';
import { socketIOManager } from '../socket';

const defaultRequestOptions = { crossDomain: true, contentType: 'application/json; charset=utf-8', dataType: 'json' };

/** From now on every request and the socket go to this server. At start, and whenever the host reports another. */
export function pointAtServer(address: string): void {
  setServerAddress(address);
  webApiHolder.init({ rootUrl: config.APIEndpoint, defaultRequestOptions }, log);
  socketIOManager.init(webApiHolder, log);
}
