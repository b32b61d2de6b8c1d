import './avatarCropperPopup.css';
import './popup.css';

/** Markup only, hidden at first: the profile and group editors show it and do the cropping. */
export { default as avatarCropperPopupTemplate } from './avatarCropperPopup.hbs';
