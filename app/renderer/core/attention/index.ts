export { attention } from './attention';
