/*
 * Opens the sign-in screens against a local server and works them as a user would. `openJoinPage`
 * first asks the server about the link and then goes the way of `openSignIn`; `fill` and `attempt`
 * act on whatever form is shown. Navigation is noted in `routes` instead of being carried out, and
 * intervals stand still until `passSeconds` moves them.
 */
import { page, userEvent } from '@vitest/browser/context';
import Backbone from 'backbone';
import { afterEach, beforeEach, expect, vi } from 'vitest';
import { type LinkRecord, userApiService } from '../connection/rest';
import { type AuthWrapperOptions, AuthWrapperView } from '../sign-in/AuthWrapperView';
import { type ServerStage, stageWithServerEachTest } from './stageWithServerEachTest';

export const field = (name: string) => page.getByRole('textbox', { name, exact: true });
export const button = (name: string) => page.getByRole('button', { name, exact: true });
export const sees = (text: string) => expect.element(page.getByText(text, { exact: true })).toBeVisible();

export interface SignInStage extends ServerStage {
  /** The fragments that the screens have asked for, oldest first. */
  routes: string[];
  openSignIn(options?: AuthWrapperOptions): Promise<AuthWrapperView>;
  openJoinPage(linkUrl: string): Promise<AuthWrapperView>;
  /** Fills the password form as Anna. */
  fill(changes?: { organization?: string; login?: string; password?: string }): Promise<void>;
  /** Presses Enter in the focused field, and waits until the sign-in request has been answered. */
  attempt(): Promise<void>;
}

/** A stage with a server and without a router. The countdowns follow `passSeconds`, everything else the real clock. */
export function signInStageEachTest(): SignInStage {
  const stage = stageWithServerEachTest() as SignInStage;
  beforeEach(() => {
    stage.routes = [];
    // `push` answers with the new length, at least 1, so the mock returns true and the address
    // stays as it is.
    vi.spyOn(Backbone.history, 'navigate').mockImplementation((fragment) => stage.routes.push(fragment) > 0);
    vi.spyOn(Backbone.history, 'getFragment').mockImplementation((fragment = '') => fragment);
    // Timeouts stay real, so polls and requests go on while a countdown stands.
    vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] });
  });
  afterEach(() => {
    vi.useRealTimers();
    vi.restoreAllMocks();
  });

  stage.openSignIn = async (options) => {
    const view = stage.show(new AuthWrapperView(options));
    // The wrapper carries this class while it loads; a test gets the view once it is gone.
    await expect.poll(() => view.el.matches('.auth-wrapper--load')).toBe(false);
    return view;
  };
  stage.openJoinPage = async (linkUrl) => {
    // `on` holds `resolve` and `reject`, passed on as the last two arguments, which turns the
    // callbacks into a promise.
    const linkData = await new Promise<LinkRecord>((...on) => userApiService.checkSignLinkInfo(linkUrl, ...on));
    return stage.openSignIn({ linkUrl, linkData, server: stage.server.address });
  };
  stage.fill = async (changes) => {
    // Changes win over the account: `{ password: 'x' }` keeps Anna's organization and login.
    const { organization, login, password } = { ...stage.server.accounts[0], ...changes };
    // `query` does not wait and gives null for a missing field, so a form without an organization
    // is filled too.
    if (field('Organization').query()) await field('Organization').fill(organization);
    await field('Login').fill(login);
    // A password input has no textbox role, so `field` would not find it.
    await page.getByPlaceholder('Password').fill(password);
  };
  stage.attempt = async () => {
    // Shift is released before Enter goes down, so Enter comes without a modifier.
    await userEvent.keyboard('{Shift}{Enter}');
    await expect.poll(() => document.querySelector('[aria-busy="true"]')).toBeNull();
  };
  return stage;
}

/**
 * Runs the due callbacks before it returns: after `passSeconds(3)`, 3000 ms, an interval of one
 * second has fired three times.
 */
export function passSeconds(seconds: number): void {
  vi.advanceTimersByTime(seconds * 1000);
}
