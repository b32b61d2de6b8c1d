export { ScreenSharingFakeBoardView } from './ScreenSharingFakeBoardView';
