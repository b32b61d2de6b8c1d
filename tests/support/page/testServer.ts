/*
 * Gives a test in the browser a handle on a server that runs outside the page. Starting the server
 * and calling it both go through custom Vitest commands, so the handle holds plain facts plus
 * functions that send a method's name and values to the server's address. That is why even simple
 * calls return promises.
 */
import { commands } from '@vitest/browser/context';
import { onTestFinished } from 'vitest';
import type { Knobs, LocalServer, LocalServerOptions, RecordedRequest, ServerRecord } from '../../../local-server';

type Facts = Pick<LocalServer, 'address' | 'port' | 'accounts' | 'links' | 'roomId'>;
/**
 * `Awaited` keeps a method that is already asynchronous from becoming a promise of a promise.
 */
type Remote<Calls> = {
  [Name in keyof Calls]: Calls[Name] extends (...values: infer Values) => infer Result
    ? (...values: Values) => Promise<Awaited<Result>>
    : never;
};

declare module '@vitest/browser/context' {
  interface BrowserCommands {
    startServer(options: LocalServerOptions): Promise<Facts>;
    callServer<Result>(address: string, name: string, values: unknown[]): Promise<Result>;
  }
}

export interface TestServer extends Facts, Remote<Pick<LocalServer, 'issueSession' | 'stop' | 'start' | 'reset'>> {
  knobs: Remote<Knobs>;
  record(): Promise<ServerRecord>;
  /** The requests whose path ends in `path`, oldest first. */
  requests(path: string): Promise<RecordedRequest[]>;
}

/** A real local server of this test's own, closed when the test ends. Call it in a test or in `beforeEach`. */
export async function startTestServer(options: Pick<LocalServerOptions, 'version'> = {}): Promise<TestServer> {
  // `origins` comes last, so it is this page's origin whatever the options hold.
  const facts = await commands.startServer({ ...options, origins: [location.origin] });
  const remote =
    <Result>(name: string) =>
    (...values: unknown[]) =>
      commands.callServer<Result>(facts.address, name, values);
  // Returns the promise, so that Vitest waits for the closing.
  onTestFinished(() => remote<void>('close')());

  const record = remote<ServerRecord>('record');
  return {
    ...facts,
    knobs: new Proxy({} as Remote<Knobs>, { get: (_knobs, name) => remote(String(name)) }),
    record,
    // Fetches the record anew on each call.
    requests: async (path) => (await record()).requests.filter((request) => request.path.endsWith(path)),
    issueSession: remote('issueSession'),
    stop: remote('stop'),
    start: remote('start'),
    reset: remote('reset'),
  };
}
