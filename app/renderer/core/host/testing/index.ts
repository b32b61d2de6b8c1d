export { FakeHost } from './FakeHost';
export { type InstalledFakeHost, installFakeHost } from './installFakeHost';
