/** "on" names report what the page's socket received or did; "emit" names ask the page to act on it. */
export const RemoteControlSocket = {
  onConnect: 'remote-control-socket-on-connect',
  emitConnect: 'remote-control-socket-emit-connect',
  onAuth: 'remote-control-socket-on-auth',
  emitAuth: 'remote-control-socket-emit-auth',
  emitClose: 'remote-control-socket-emit-close',
  onDisconnect: 'remote-control-socket-on-disconnect',
  onError: 'remote-control-socket-on-error',
  onConnectionError: 'remote-control-socket-on-connection-error',
  onErrorMessage: 'remote-control-socket-on-error-message',
  emitErrorMessage: 'remote-control-socket-emit-error-message',
  onControlRequest: 'remote-control-socket-on-control-request',
  emitControlRequest: 'remote-control-socket-emit-control-request',
  onControlResponse: 'remote-control-socket-on-control-response',
  emitControlResponse: 'remote-control-socket-emit-control-response',
  onControlCommand: 'remote-control-socket-on-control-command',
  emitControlCommand: 'remote-control-socket-emit-control-command',
  onControlStop: 'remote-control-socket-on-control-stop',
  /** Travels both ways: the page sends it back once the server has acknowledged the stop. */
  emitControlStop: 'remote-control-socket-emit-control-stop',
  onPairDisconnected: 'remote-control-socket-on-pair-disconnected',
} as const;

export const RemoteControlClientServiceEvent = {
  runningStateChanged: 'remote-control-client-service-event-state-changed',
} as const;

/** From the host to the conference window. */
export const RemoteControlCommand = {
  START: 'remote-control-command-start',
  STOP: 'remote-control-command-stop',
  ACCEPTED: 'remote-control-command-accepted',
  ERROR: 'remote-control-command-error',
} as const;

/** From the conference window to the host. */
export const RemoteControlEvent = {
  Request: 'remote-control-request',
  Pause: 'remote-control-pause',
  Stop: 'remote-control-stop',
  StopShared: 'remote-control-stop-shared',
  StartShared: 'remote-control-start-shared',
} as const;

export const RemoteControlState = {
  NONE: 'NONE',
  CONNECTED: 'CONNECTED',
  REQUEST_SENT: 'REQUEST_SENT',
  RESPONSE_WAIT: 'RESPONSE_WAIT',
  MASTER: 'MASTER',
  SLAVE: 'SLAVE',
} as const;
export type RemoteControlState = keyof typeof RemoteControlState;

export const DefaultSocketIOCommand = {
  connect: 'connect',
  disconnect: 'disconnect',
  error: 'error',
  connectError: 'connect_error',
} as const;

export const RemoteControlSocketCommand = {
  auth: 'AUTH',
  authorized: 'AUTHORIZED',
  controlRequest: 'CONTROL_REQUEST',
  controlResponse: 'CONTROL_RESPONSE',
  controlCommand: 'CONTROL_COMMAND',
  controlStop: 'CONTROL_STOP',
  pairDisconnected: 'PAIR_DISCONNECTED',
  errorMessage: 'ERROR_MESSAGE',
} as const;
