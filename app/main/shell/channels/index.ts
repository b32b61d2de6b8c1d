export type { ChannelLayer } from './ChannelLayer';
export { sendToPage, WebContentsEmitter } from './emitters';
export {
  ApplicationStateServiceEvent,
  RENDERER_INITIALIZE,
  UpdaterEvent,
  UpdateServiceEvent,
  type UpdateState,
} from './hostEvents';
export {
  EventMediator,
  IpcMainInvokeMediator,
  IpcMainMediator,
  type MessageEntry,
  type RequestEntry,
} from './mediators';
