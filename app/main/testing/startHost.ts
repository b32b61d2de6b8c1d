import { mkdirSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { onTestFinished } from 'vitest';
import { createMemoryRuntime, type MemoryRuntimeOptions, type MemoryWindow } from '../../runtime/memory';
import type { Container } from '../../shared/container';
import { bootstrapMainProcess, type StartOptions } from '../bootstrapMainProcess';
import { PLAIN_LOGOS } from '../services/pictures/pictureFiles';
import type { PackageRecord } from '../shell/config/packageRecord';
import type { PageFilling } from '../shell/windows/loadPage';

const RECORD: PackageRecord = {
  name: 'Nerlo-Cordo',
  appId: 'example.nerlo.cordo',
  version: '1.11.0',
  buildNumber: '',
  buildTime: '1700000000000',
  desktopBuildType: 'production',
};

export interface HostOptions extends StartOptions, Pick<MemoryRuntimeOptions, 'platform' | 'desktop' | 'args'> {
  record?: Partial<PackageRecord>;
  /** The content of the settings file: a record, or the very text. */
  settings?: object | string;
}

export function temporaryFolder(): string {
  const folder = mkdtempSync(join(tmpdir(), 'nerlo-host-'));
  onTestFinished(() => rmSync(folder, { recursive: true, force: true }));
  return folder;
}

/** The whole host on the in-memory runtime, with real files in a folder of its own. One runs at a time. */
export class TestHost {
  readonly runtime;
  readonly userData: string;
  readonly settingsFile: string;
  container!: Container;

  constructor(
    private readonly options: HostOptions = {},
    private readonly folder = temporaryFolder(),
  ) {
    const appFolder = join(folder, 'kapitan');
    this.userData = join(folder, 'Nerlo-Cordo');
    this.settingsFile = join(this.userData, 'config.json');
    this.runtime = createMemoryRuntime({ ...options, appFolder, appDataFolder: folder });
    mkdirSync(join(appFolder, 'assets/logos'), { recursive: true });
    for (const { file } of PLAIN_LOGOS) writeFileSync(join(appFolder, file), file);
    writeFileSync(join(appFolder, 'package.json'), JSON.stringify({ ...RECORD, ...options.record }));
    const { settings } = options;
    if (settings === undefined) return;
    mkdirSync(this.userData, { recursive: true });
    writeFileSync(this.settingsFile, typeof settings === 'string' ? settings : JSON.stringify(settings));
  }

  async start(): Promise<this> {
    onTestFinished(() => this.runtime.app.quit());
    this.container = await bootstrapMainProcess(this.runtime, { splashMs: 0, ...this.options });
    return this;
  }

  /** Quits, and starts anew with the same files and credential store. */
  async restart(): Promise<TestHost> {
    await this.runtime.app.quit();
    return this.again().start();
  }

  /** The next run on the same files and credential store, not yet started. */
  again(options?: HostOptions): TestHost {
    return new TestHost(
      { ...this.options, settings: undefined, desktop: this.runtime.desktop, ...options },
      this.folder,
    );
  }

  get main(): MemoryWindow {
    const window = this.runtime.windowShowing('index.html');
    if (!window) throw new Error('There is no main window');
    return window;
  }

  /** Speaks as the messenger page. */
  get page(): MemoryWindow['contents']['page'] {
    return this.main.contents.page;
  }

  log(): string {
    return readFileSync(join(this.runtime.app.folder('logs'), 'main.log'), 'utf8');
  }

  savedSettings(): Record<string, unknown> {
    return JSON.parse(readFileSync(this.settingsFile, 'utf8'));
  }
}

export function startHost(options?: HostOptions): Promise<TestHost> {
  return new TestHost(options).start();
}

/** The argument lists of what the host has sent to the window's page on one channel. */
export function sentTo(window: MemoryWindow, channel: string): unknown[][] {
  return window.contents.sent.filter((message) => message.channel === channel).map(({ args }) => args);
}

export function fillingOf(window: MemoryWindow): PageFilling | undefined {
  return window.contents.calls[0]?.args[0] as PageFilling | undefined;
}

/** Clicks an item of the main window's menu by the labels that lead to it, as the title bar would. */
export function chooseInMenu(host: TestHost, menuLabel: string, itemLabel: string): void {
  const menu = host.main.pageState.menu.find(({ label }) => label === menuLabel);
  const item = menu?.submenu?.find(({ label }) => label === itemLabel);
  if (!item) throw new Error(`The menu offers no "${itemLabel}"`);
  host.main.activateMenuItem(item.key);
}

/** Lets everything run that waits for no timer and no file. */
export function settle(): Promise<void> {
  return new Promise((resolve) => process.nextTick(resolve));
}
