export { bindTargets } from './detectTargets';
export { AppTarget, type BundleTarget, TYPES } from './targets';
