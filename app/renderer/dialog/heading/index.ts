export { ChatHeadingView } from './ChatHeadingView';
