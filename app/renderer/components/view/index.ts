export { BaseView, type ViewOptions } from './BaseView';
export { ControlModel } from './ControlModel';
export type { ChildView, ChildViews } from './childViews';
export { claimKey, type KeyClaim } from './claimKey';
export { controlText } from './controlTexts';
export { onWindowResize } from './onWindowResize';
export { type CompiledTemplate, Template } from './Template';
export { View } from './View';
export { contentTop, keepInside, type Size, viewportSize } from './viewport';
