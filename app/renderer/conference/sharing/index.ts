export { ScreenSharingFakeBoardView } from './ScreenSharingFakeBoardView';
export { stopOwnDocument } from './stopOwnDocument';
