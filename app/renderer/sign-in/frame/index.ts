import './frame.css';
import './form.css';

export { default as authHeaderTemplate } from './authHeader.hbs';
export { Countdown } from './Countdown';
export { showLine } from './showLine';

/** While the screen's root has this class, its loader shows. */
export const LOADING_CLASS = 'auth-wrapper--load';
