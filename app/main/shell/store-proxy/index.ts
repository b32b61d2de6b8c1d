export { type AsyncStoreProxy, StoreProxyMediator } from './StoreProxyMediator';
