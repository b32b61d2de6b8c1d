export { type HeaderOptions, HeaderView } from './HeaderView';
