import { existsSync, mkdirSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { isDeepStrictEqual } from 'node:util';
import { type Browser, chromium, type Locator, type Page } from 'playwright';
import { expect } from 'playwright/test';
import { withinTime } from '../../app/runtime/common/promises';
import { processesNaming } from '../../app/runtime/testing/processes';
import { LANGUAGES, type SettingKey, type Settings } from '../../app/shared/records';
import type { Account } from '../../local-server';
import { DebuggerLine } from './DebuggerLine';
import { HostProcess } from './HostProcess';
import type { HostScope } from './storyHost';
import { tidyHost } from './tidyHost';

export const PATIENCE_MS = 30_000;

export interface LaunchOptions {
  /** The default server address of this installation. */
  server: string;
  /** English unless given; null writes no settings file, as at the very first start. */
  settings?: Partial<Settings> | null;
  /** The name of an X display, for real windows. Headless without one. */
  display?: string;
  hasCredentialStore?: boolean;
  /** Cameras with a moving picture, and microphones that beep. */
  hasDevices?: boolean;
  /** No splash unless given. */
  splashMs?: number;
  /** The browser notes all requests in "network.json", which is whole once it has ended. */
  hasNetworkLog?: boolean;
  /** As many a second as users get. Stories do with half. */
  hasAllFrames?: boolean;
  /** Runs inside the host before it starts, to script the desktop for instance. It can use nothing but its scope. */
  prepare?: (scope: HostScope) => void;
  environment?: NodeJS.ProcessEnv;
}

/** The host reads these whenever it needs them, so one that runs takes them as well as a new one. */
const LIVE_SETTINGS: SettingKey[] = ['APP_SERVER_ADDRESS', 'APP_THEME', 'APP_HAS_USER_EVER_LOGGED_IN'];

/** What only a new program can be given. */
function lastingOptions({
  display,
  hasDevices = false,
  hasCredentialStore = true,
  settings = {},
  ...others
}: LaunchOptions) {
  const isLasting = ([key]: [string, unknown]) => !LIVE_SETTINGS.includes(key as SettingKey);
  const lastingSettings = settings && Object.fromEntries(Object.entries(settings).filter(isLasting));
  return { display, hasDevices, hasCredentialStore, settings: lastingSettings, ...others };
}

/** One person's installation: an application-data folder, and the real program running on it. */
export class RunningApp {
  readonly appDataFolder = mkdtempSync(join(tmpdir(), 'nerlo-story-'));
  readonly userDataFolder = join(this.appDataFolder, 'Nerlo-Cordo');
  host!: HostProcess;
  /** The messenger page of the current run. */
  page!: Page;
  /** What the pages wrote to their consoles, before the log's mask. */
  readonly consoleLines: string[] = [];
  /** Any one fails the story. */
  readonly uncaughtErrors: string[] = [];
  private browser?: Browser;
  private line?: DebuggerLine;
  /** Where the log of this story begins. */
  private logStart = 0;

  constructor(private readonly options: LaunchOptions) {
    if (options.settings === null) return;
    const APP_LANGUAGE = LANGUAGES.find(({ code }) => code === 'en');
    mkdirSync(this.userDataFolder);
    writeFileSync(
      join(this.userDataFolder, 'config.json'),
      JSON.stringify({ APP_LANGUAGE, APP_HAS_USER_EVER_LOGGED_IN: true, ...options.settings }),
    );
  }

  /** Another host on this installation, left to itself: a second start. */
  spawnHost(args?: string[], changes?: Partial<LaunchOptions>): HostProcess {
    const {
      server,
      display,
      hasCredentialStore = true,
      hasDevices = false,
      splashMs = 0,
      hasNetworkLog = false,
      hasAllFrames = false,
      prepare,
      environment,
    } = { ...this.options, ...changes };
    return new HostProcess({
      server,
      args,
      appDataFolder: this.appDataFolder,
      headless: !display,
      hasCredentialStore,
      hasDevices,
      splashMs,
      hasNetworkLog,
      hasAllFrames,
      prepare: prepare && String(prepare),
      environment: { DISPLAY: display, ...environment },
    });
  }

  async start(args?: string[]): Promise<this> {
    this.host = this.spawnHost(args);
    await this.host.reported('started');
    return this.connect();
  }

  private async connect(): Promise<this> {
    // Only now: a second debugger would let new pages run before the runtime has prepared them.
    const { url } = await this.host.reported('engine');
    this.line = await DebuggerLine.open(url, (error) => this.uncaughtErrors.push(error));
    // By itself it would take every file that the browser saves.
    this.browser = await chromium.connectOverCDP(this.line, { noDefaults: true });
    for (const context of this.browser.contexts()) {
      context.setDefaultTimeout(PATIENCE_MS);
      // Without a listener the debugger answers by itself, and the runtime's way to refuse a close is such a dialog.
      context.on('dialog', () => {});
      context.on('console', (line) => this.consoleLines.push(line.text()));
    }
    this.page = await this.window('index.html');
    return this;
  }

  /** Whether this program, once it is tidy, can be what these options ask for. Nothing is left of its own splash. */
  fits(options: LaunchOptions): boolean {
    const { splashMs, ...own } = this.options;
    return isDeepStrictEqual(lastingOptions(options), lastingOptions(own));
  }

  /**
   * Puts back all that stories usually change, and leaves the window without the messenger. False when this one has
   * changed more than that: the program is then of no use to another.
   */
  async tidy(nextServer: string): Promise<boolean> {
    const { display, hasDevices, hasCredentialStore } = this.options;
    // Whoever prepares a host, or settings that it reads as it starts, wants a new one.
    const isUsual = this.fits({ server: nextServer, display, hasDevices, hasCredentialStore });
    if (!this.host?.isRunning || !isUsual) return false;
    // With the driver go the clocks, routes and sizes that it has given the page.
    this.line?.close();
    return withinTime(this.inHost(tidyHost), PATIENCE_MS, 'busy').catch(() => false);
  }

  /** The tidied program as after a start with these options, which it fits. */
  async resume({ settings }: Partial<LaunchOptions>): Promise<this> {
    this.logStart += this.log().length;
    this.consoleLines.length = 0;
    await this.inHost(async ({ container, TYPES, runtime }, settings) => {
      container.get(TYPES.PersistentStorage).setMultiple(settings);
      const window = container.get(TYPES.ApplicationStateService).getMainWindow();
      await window.contents.load(runtime.app.pageUrl('index.html'));
      window.show();
    }, settings ?? {});
    return this.connect();
  }

  pages(): Page[] {
    return this.browser?.contexts().flatMap((context) => context.pages()) ?? [];
  }

  /** Waits for the window or view whose address holds this text. */
  async window(address: string): Promise<Page> {
    const find = () => this.pages().find((page) => page.url().includes(address));
    await expect.poll(find, { message: `a window showing ${address}`, timeout: PATIENCE_MS }).toBeDefined();
    return find() as Page;
  }

  async sees(text: string | RegExp): Promise<void> {
    await this.page.getByText(text).filter({ visible: true }).first().waitFor();
  }

  button(name: string | RegExp): Locator {
    return this.page.getByRole('button', { name, exact: true });
  }

  /** Fills and sends the password form, in whichever language it shows. */
  async submitSignIn({
    organization,
    login,
    password,
  }: Pick<Account, 'organization' | 'login' | 'password'>): Promise<void> {
    await this.page.locator('[name="organization"]').fill(organization);
    await this.page.locator('[name="username"]').fill(login);
    await this.page.locator('[name="password"]').fill(password);
    await this.page.locator('#btn-login').click();
  }

  async signIn(account: Account): Promise<this> {
    await this.submitSignIn(account);
    await this.page.waitForURL(/#chats/);
    await this.page.getByRole('navigation').first().waitFor();
    return this;
  }

  /** The user closes the window, which hides it. Settles when the page knows. */
  async hideWindow(): Promise<void> {
    this.line?.pretendFocus(false);
    await this.inHost(({ container, TYPES }) => container.get(TYPES.ApplicationStateService).getMainWindow().close());
    await this.untilPage(() => document.hidden && !document.hasFocus());
  }

  /** The window stays in sight, and another one has the keyboard. Settles when the page knows. */
  async lookElsewhere(): Promise<void> {
    if (!this.options.display) throw new Error('Without a screen every window has the focus: launch on a display.');
    this.line?.pretendFocus(false);
    await this.inHost(async ({ runtime }) => {
      const other = await runtime.windows.create({ title: 'Elsewhere', bounds: { width: 200, height: 100 } });
      other.show();
    });
    await this.untilPage(() => !document.hasFocus());
  }

  /** Back from either of the two. */
  async lookAtWindow(): Promise<void> {
    await this.inHost(({ container, TYPES, runtime }) => {
      for (const window of runtime.windows.all()) if (window.title === 'Elsewhere') window.destroy();
      container.get(TYPES.ApplicationStateService).getMainWindow().show();
    });
    this.line?.pretendFocus(true);
    await this.untilPage(() => !document.hidden && document.hasFocus());
  }

  /** Asked from here: a hidden page gets none of the animation frames by which the driver would wait. */
  private untilPage(isSo: () => boolean): Promise<void> {
    return expect.poll(() => this.page.evaluate(isSo), { timeout: PATIENCE_MS }).toBe(true);
  }

  inHost<Result, Argument = undefined>(fn: (scope: HostScope, argument: Argument) => Result, argument?: Argument) {
    return this.host.run(fn, argument);
  }

  log(): string {
    const file = join(this.userDataFolder, 'logs/main.log');
    return existsSync(file) ? readFileSync(file, 'utf8').slice(this.logStart) : '';
  }

  /** The ids of the engine's processes: all of them name the user-data folder on their command line. */
  engineProcesses(): number[] {
    return processesNaming(this.appDataFolder);
  }

  /** Quits as Ctrl+C does, and gives the exit code. */
  quit(): Promise<number | null> {
    return this.host.signal('SIGINT');
  }

  async kill(): Promise<void> {
    await this.host.signal('SIGKILL');
  }

  async restart(): Promise<this> {
    await this.quit();
    return this.start();
  }

  async saveEvidence(folder: string): Promise<void> {
    mkdirSync(folder, { recursive: true });
    writeFileSync(join(folder, 'main.log'), `${this.log()}\n${this.host?.output}`);
    const pictures = this.pages().map((page, index) =>
      page.screenshot({ path: join(folder, `${index}.png`), timeout: 5000 }),
    );
    await Promise.allSettled(pictures);
  }

  async dispose(): Promise<void> {
    await this.host?.signal('SIGKILL');
    await expect.poll(() => this.engineProcesses(), { timeout: PATIENCE_MS }).toEqual([]);
    rmSync(this.appDataFolder, { recursive: true, force: true, maxRetries: 5 });
  }
}
