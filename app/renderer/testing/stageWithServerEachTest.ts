import { afterEach, beforeEach } from 'vitest';
import type { Account, SignInAnswer } from '../../../local-server';
import { startTestServer, type TestServer } from '../../../tests/support/page/testServer';
import { pointAtServer } from '../connection/lifecycle';
import { loginUserManager, type SignInProof } from '../connection/session';
import { appStateManager } from '../core/app-state';
import { APP_EVENTS, eventBus } from '../core/bus';
import { openStage, type Stage, type StageOptions } from './openStage';

export interface ServerStage extends Stage {
  server: TestServer;
  /** Fills the session as a sign-in would, Anna's unless said otherwise. Raises no `USER_LOGIN`. */
  signIn(account?: Account, proof?: SignInProof): Promise<SignInAnswer>;
  /** Starts a second server and points the page at it. The session is left as it is. */
  moveToAnotherServer(): Promise<TestServer>;
}

/** Like `stageEachTest`, and each test gets a real local server of its own, at which the page points. */
export function stageWithServerEachTest(options: Omit<StageOptions, 'server'> = {}): ServerStage {
  const stage = {
    async signIn(account = stage.server.accounts[0], proof?: SignInProof): Promise<SignInAnswer> {
      const answer = await stage.server.issueSession(account.id);
      loginUserManager.acceptSignIn(answer, proof);
      return answer;
    },
    async moveToAnotherServer() {
      const other = await startTestServer();
      appStateManager.forgetServer();
      pointAtServer(other.address);
      eventBus.trigger(APP_EVENTS.APP_SETTINGS_SUCCESSFULLY_UPDATED);
      return other;
    },
  } as ServerStage;
  beforeEach(async () => {
    const server = await startTestServer();
    Object.assign(stage, { server }, await openStage({ ...options, server: server.address }));
  });
  afterEach(() => stage.close());
  return stage;
}
