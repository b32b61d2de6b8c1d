export { Container } from './Container';
export { createLazyInject } from './createLazyInject';
export { inject, injectable } from './decorators';
export { type Identifier, identifier } from './identifier';
