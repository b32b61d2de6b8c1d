export { Hits } from './Hits';
export { hearKey } from './hearKey';
export { keepSearching } from './keepSearching';
