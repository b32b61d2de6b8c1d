import { type RegistrationSet, ServiceContainer } from './ServiceContainer';

/**
 * The type of every service by its key. Whoever provides a service adds its key from their own module:
 * `declare module '../injector' { interface PageServices { 'my.service': MyService } }`.
 */
// biome-ignore lint/suspicious/noEmptyInterface: filled by declaration merging
export interface PageServices {}

export type Injector = ServiceContainer<PageServices>;
export type ServiceSet = RegistrationSet<PageServices>;

export const injector: Injector = new ServiceContainer();
