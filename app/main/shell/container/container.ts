import { Container, createLazyInject } from '../../../shared/container';

/** The host's one container. `bindServices` fills it. */
export const container = new Container();
export const lazyInject = createLazyInject(container);
