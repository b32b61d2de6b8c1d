export type { ChannelLayer, Handler } from './ChannelLayer';
export { Emitter, sendToPage, WebContentsEmitter } from './emitters';
export {
  ApplicationStateServiceEvent,
  type HostEvent,
  RENDERER_INITIALIZE,
  UpdaterEvent,
  UpdateServiceEvent,
  type UpdateState,
} from './hostEvents';
export {
  EventMediator,
  IpcMainInvokeMediator,
  IpcMainMediator,
  Mediator,
  type MessageEntry,
  type RequestEntry,
} from './mediators';
