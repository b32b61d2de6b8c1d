export { attention, isCallDocked } from './attention';
