export { connectivityChecker } from './connectivityChecker';
export { pageReload } from './pageReload';
