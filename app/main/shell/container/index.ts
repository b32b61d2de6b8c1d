export { inject, injectable } from '../../../shared/container';
export { container, lazyInject } from './container';
export { type HostServices, TYPES } from './types';
