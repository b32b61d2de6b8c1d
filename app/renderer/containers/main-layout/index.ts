export { type MainLayoutOptions, MainLayoutView } from './MainLayoutView';
