export { avatarCropperPopupTemplate } from './avatarCropperPopup';
export { BasePopupView, type PopupEvent } from './BasePopupView';
export { type ConfirmModalChanges, type ConfirmModalOptions, ConfirmModalView } from './ConfirmModalView';
export { dialogHost } from './DialogHost';
export { dialogServices } from './DialogService';
export { GroupButtonsView } from './GroupButtonsView';
export { lazyPopup, type Popup } from './lazyPopup';
export { mayLoseInput } from './mayLoseInput';
export { setButtonDisabled } from './setButtonDisabled';
