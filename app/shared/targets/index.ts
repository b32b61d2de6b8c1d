export { bindTargets, getArch, getPlatform } from './detectTargets';
export { AppTarget, ArchTarget, type BundleTarget, TYPES } from './targets';
