export { StoreProxyMediator } from './StoreProxyMediator';
