export * from './contracts';
export * from './createRpcClient';
export * from './protocol';
