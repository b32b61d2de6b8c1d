import { maskSecrets } from '../../../shared/logging';

export enum CDTDebuggerCommand {
  EnableNetworkInterception = 'Network.enable',
}

export enum CDTNetworkMethod {
  HttpRequestWillBeSent = 'Network.requestWillBeSent',
  HttpResponseReceived = 'Network.responseReceived',
  HttpLoadingFailed = 'Network.loadingFailed',
  HttpLoadingFinished = 'Network.loadingFinished',
  HttpRequestServedFromCache = 'Network.requestServedFromCache',
  WebSocketCreated = 'Network.webSocketCreated',
  WebSocketWillSendHandshakeRequest = 'Network.webSocketWillSendHandshakeRequest',
  WebSocketHandshakeResponseReceived = 'Network.webSocketHandshakeResponseReceived',
  WebSocketSent = 'Network.webSocketFrameSent',
  WebSocketReceived = 'Network.webSocketFrameReceived',
  WebSocketError = 'Network.webSocketFrameError',
  WebSocketClosed = 'Network.webSocketClosed',
}

const RECORDED_METHODS = new Set<string>(Object.values(CDTNetworkMethod));
const DATA_URL_LENGTH = 50;

function shorten(key: string, value: unknown): unknown {
  // The body once more, in Base64, where no mask could find a password.
  if (key === 'postDataEntries') return undefined;
  const isDataUrl = key === 'url' && typeof value === 'string' && value.startsWith('data:');
  return isDataUrl ? `${value.slice(0, DATA_URL_LENGTH)}...` : value;
}

/** The log line for a protocol event; nothing for one that is not recorded. */
export function describeTraffic(method: string, params: unknown): string | undefined {
  if (!RECORDED_METHODS.has(method)) return undefined;
  const json = JSON.stringify(params, shorten);
  if (!method.startsWith('Network.webSocket')) return `[${method}] ${json}`;
  // Masked first: without its backslashes, a quote inside a secret would look like the secret's end.
  return `[${method}] ${maskSecrets(json).replaceAll('\\"', '"')}`;
}
