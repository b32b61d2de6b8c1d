export { alertModalTranslations } from './alertModalTranslations';
export { ask, type Question } from './ask';
export type { DialogChanges, DialogOptions } from './DialogOptions';
export { type Ending, untilEvent, untilTime } from './Ending';
export { handleAPIErrors } from './handleAPIErrors';
export { tell } from './tell';
