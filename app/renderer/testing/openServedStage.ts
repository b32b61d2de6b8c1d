import { onTestFinished } from 'vitest';
import { startTestServer, type TestServer } from '../../../tests/support/page/testServer';
import { loginUserManager, type SignInAnswer } from '../connection/session';
import { openStage, type Stage, type StageOptions } from './openStage';

export interface ServedStage extends Stage {
  server: TestServer;
  /** Gives the page a session of the server's first account, or of the one named, without a request. */
  signIn(userId?: string): Promise<SignInAnswer>;
}

/** A stage that talks to a local server of its own. Both go when the test ends. */
export async function openServedStage(options: StageOptions & { version?: string } = {}): Promise<ServedStage> {
  const server = await startTestServer({ version: options.version });
  const stage = await openStage({ ...options, server: server.address });
  onTestFinished(() => stage.close());

  async function signIn(userId = server.accounts[0].id): Promise<SignInAnswer> {
    const answer = (await server.issueSession(userId)) as SignInAnswer;
    loginUserManager.acceptSignIn(answer);
    return answer;
  }
  return { ...stage, server, signIn };
}
