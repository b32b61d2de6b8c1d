import { execFileSync, spawn } from 'node:child_process';
import { existsSync, mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { type Browser, chromium, type Page } from 'playwright';
import { expect } from 'playwright/test';
import { findChromium } from '../../app/runtime/chromium/engine/findChromium.mjs';
import { processesNaming } from '../../app/runtime/testing/processes';
import { PATIENCE_MS, RunningApp } from './RunningApp';

/** The package as a user gets it, installed below a root of its own. Nothing of the tests runs inside it. */
export class InstalledApp extends RunningApp {
  readonly root = join(this.appDataFolder, 'root');
  private readonly tools = join(this.appDataFolder, 'tools');
  private connection?: Browser;

  constructor(
    packageFile: string,
    private readonly display: string,
  ) {
    super({ server: '' });
    for (const folder of [this.tools, join(this.root, 'var/lib/dpkg')]) mkdirSync(folder, { recursive: true });
    this.addTool('browser', `exec "${findChromium()}" --remote-debugging-port=0 "$@"`);
    // Stands in for the system's password prompt, and keeps dpkg inside the root.
    const confined = `--root="${this.root}" --log="${this.root}/dpkg.log" --force-depends,not-root,bad-path`;
    this.addTool('pkexec', `[ "$1" = dpkg ] && shift && exec dpkg ${confined} "$@"`);
    execFileSync(join(this.tools, 'pkexec'), ['dpkg', '-i', packageFile], { stdio: 'pipe' });
  }

  /** A command line, typed in a session whose system is the root. */
  run(commandLine: string): void {
    const { WAYLAND_DISPLAY, XDG_CURRENT_DESKTOP, DESKTOP_SESSION, ...inherited } = process.env;
    const env = {
      ...inherited,
      DISPLAY: this.display,
      HOME: this.appDataFolder,
      NERLO_CHROMIUM: join(this.tools, 'browser'),
      PATH: `${this.tools}:${this.root}/usr/bin:${process.env.PATH}`,
      XDG_CONFIG_HOME: this.appDataFolder,
      XDG_DATA_DIRS: `${this.root}/usr/share`,
      XDG_DATA_HOME: this.appDataFolder,
    };
    spawn(commandLine, { shell: true, cwd: this.appDataFolder, env, stdio: 'ignore' });
  }

  /** Waits until the program's start of this number has loaded the messenger, and takes hold of that page. */
  async inRun(number: number): Promise<this> {
    const loaded = () => this.log().split('Application started')[number]?.includes('did-finish-load');
    await expect.poll(loaded, { timeout: 2 * PATIENCE_MS }).toBe(true);
    const [port] = readFileSync(join(this.userDataFolder, 'engine/DevToolsActivePort'), 'utf8').split('\n');
    this.connection = await chromium.connectOverCDP(`http://127.0.0.1:${port}`, { noDefaults: true });
    for (const context of this.connection.contexts()) {
      context.setDefaultTimeout(2 * PATIENCE_MS);
      context.on('dialog', () => {});
    }
    this.page = await this.window('index.html');
    return this;
  }

  override pages(): Page[] {
    return this.connection?.contexts().flatMap((context) => context.pages()) ?? [];
  }

  /** Tries again when news of an update has redrawn the menu under the pointer. */
  async chooseInMenu(menu: string, item: string): Promise<void> {
    await expect(async () => {
      await this.page.keyboard.press('Escape');
      await this.page.getByRole('menuitem', { name: menu, exact: true }).click();
      await this.page.getByRole('menuitem', { name: item, exact: true }).click({ timeout: PATIENCE_MS / 3 });
    }).toPass({ timeout: 2 * PATIENCE_MS });
  }

  get hasDownload(): boolean {
    return existsSync(join(this.userDataFolder, 'updates'));
  }

  async end(signal: NodeJS.Signals): Promise<void> {
    for (const pid of processesNaming(`${this.root}/opt/nerlo-cordo/app/main.js`)) {
      try {
        process.kill(pid, signal);
      } catch {
        // A second start, which has handed its link over and ended by itself.
      }
    }
    await expect.poll(() => this.engineProcesses(), { timeout: PATIENCE_MS }).toEqual([]);
  }

  override async dispose(): Promise<void> {
    await this.end('SIGKILL');
    await super.dispose();
  }

  private addTool(name: string, script: string): void {
    writeFileSync(join(this.tools, name), `#!/bin/sh\n${script}\n`, { mode: 0o755 });
  }
}
