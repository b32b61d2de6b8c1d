export { inject, injectable } from '../../../shared/container';
export { container, lazyInject } from './container';
export { TYPES } from './types';
