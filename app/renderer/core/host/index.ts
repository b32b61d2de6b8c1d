export { RPC_CHANNEL } from '../../../shared/rpc';
export { getRpcClient, type RpcClientOf } from './getRpcClient';
export { getHostBridge, hostIpc, listenToHost } from './hostIpc';
export { hostIpcHelpers } from './hostIpcHelpers';
export { limitLoading } from './limitLoading';
export { RpcProvider, useAppRpc } from './RpcProvider';
