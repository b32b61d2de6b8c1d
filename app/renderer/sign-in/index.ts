export { AuthWrapperView } from './AuthWrapperView';
export { AutoLoginView } from './server/AutoLoginView';
export { SigninServerView } from './server/SigninServerView';
