export { applicationRouterModule } from './applicationRouterModule';
export { DocumentSettingsCaller } from './DocumentSettingsCaller';
export { externalWindowRouterModule } from './externalWindowRouterModule';
export type { RpcBinding } from './RpcBinding';
export { RpcMediator } from './RpcMediator';
