export { addRule } from './addRule';
export { ARROW_POSITION_X, ARROW_POSITION_Y } from './arrowPosition';
export { type OverlayPlacement, OverlayView } from './OverlayView';
export { PopoverView } from './PopoverView';
