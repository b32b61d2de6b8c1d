export { FakeHost, type SentMessage } from './FakeHost';
export { type FakeHostOptions, type InstalledFakeHost, installFakeHost } from './installFakeHost';
