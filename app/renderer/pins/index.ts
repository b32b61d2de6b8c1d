export { MessagesPinnedBanner } from './banner/MessagesPinnedBanner';
export { PinTracking } from './banner/PinTracking';
export { MessagesPinnedDrawer } from './drawer/MessagesPinnedDrawer';
