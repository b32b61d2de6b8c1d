/*
 * Puts the shared application, window and view classes on top of parts that live in memory. A
 * window or view is made from a MemoryContents, a surface or mount that does nothing, and the
 * caller's options, and is then entered in the window list, which tells the application when all
 * windows have closed. Pages speak to the host through one BridgeDoor. Tests steer the whole by
 * assigning the public fields, such as `screens` or `loadPage`, and by reading what the
 * ScriptedDesktop noted.
 */
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type {
  Capture,
  CaptureSource,
  Contents,
  DesktopRuntime,
  Display,
  MediaAccessStatus,
  ViewOptions,
  WindowOptions,
} from '../api';
import { BaseApplication } from '../common/BaseApplication';
import { SessionList } from '../common/BaseSession';
import { BridgeDoor } from '../common/BridgeDoor';
import { displaysFrom, initialBounds } from '../common/geometry';
import { KeyedEncryption } from '../common/KeyedEncryption';
import { ManagedView } from '../common/ManagedView';
import { ManagedWindow } from '../common/ManagedWindow';
import { ignore } from '../common/promises';
import type { Surface } from '../common/Surface';
import { WindowList } from '../common/WindowList';
import { ScriptedDesktop } from '../testing/ScriptedDesktop';
import { MemoryContents, type MemoryPageWorld } from './MemoryContents';
import { MemorySession } from './MemorySession';

export type MemoryWindow = ManagedWindow<MemoryContents>;
export type MemoryView = ManagedView<MemoryContents>;

export interface MemoryRuntimeOptions {
  platform?: 'win32' | 'darwin' | 'linux';
  appFolder?: string;
  appDataFolder?: string;
  args?: string[];
  /** Pass the desktop of an earlier runtime to play a restart: its credential store is kept. */
  desktop?: ScriptedDesktop;
}

class MemoryApplication extends BaseApplication {
  /**
   * For a test to set, so as to play a second start of the application.
   */
  hasOtherInstance = false;
  dockBadge = '';

  setDockBadge(text: string): void {
    this.dockBadge = text;
  }

  async takeSingleInstance(): Promise<boolean> {
    // Refused while the test plays another instance or the inherited `otherComputer` is set. It is
    // worked out anew at each call, so after forgetOtherComputer a second try can succeed.
    return !this.hasOtherInstance && !this.otherComputer;
  }

  forgetOtherComputer(): void {
    this.otherComputer = undefined;
  }

  protected async startEngine(): Promise<void> {}

  /**
   * There is no process to end, so the inherited startInstalling is all that remains of this step.
   */
  protected async endProcess(): Promise<void> {
    this.startInstalling();
  }
}

/**
 * Every command is swallowed and no focus is reported, so what a test reads of a window's state
 * comes from ManagedWindow's own bookkeeping and not from here.
 */
function unseenSurface(hasFrame: boolean): Surface {
  return {
    reportsFocus: false,
    hasFrame,
    bind: ignore,
    show: ignore,
    showAside: ignore,
    hide: ignore,
    focus: ignore,
    focusPage: ignore,
    minimize: ignore,
    setMaximized: ignore,
    setFullScreen: ignore,
    setBounds: ignore,
    setTitle: ignore,
    setIcon: ignore,
    setProgress: ignore,
  };
}

/** The whole runtime without a process, a screen or a file, for tests of the host's services. */
class MemoryRuntime implements DesktopRuntime {
  readonly app: MemoryApplication;
  readonly desktop: ScriptedDesktop;
  readonly dialogs: ScriptedDesktop['dialogs'];
  readonly secrets: ScriptedDesktop['secrets'];
  readonly createTray: ScriptedDesktop['createTray'];
  readonly notify: ScriptedDesktop['notify'];
  readonly encryption: KeyedEncryption;
  readonly bridge = new BridgeDoor();
  readonly sessions = new SessionList((partition) => new MemorySession(partition));
  readonly views: MemoryView[] = [];

  /** Stands for the load of every page: throw to fail it, wait to hold it. */
  loadPage: MemoryPageWorld['loadPage'] = ignore;
  /**
   * Empty until a test fills it, so `capture.sources` finds nothing at first.
   */
  captureSources: CaptureSource[] = [];
  mediaAccess: MediaAccessStatus = 'granted';
  screens: Display[] = [
    {
      id: 1,
      bounds: { x: 0, y: 0, width: 1920, height: 1080 },
      workArea: { x: 0, y: 0, width: 1920, height: 1040 },
      scaleFactor: 1,
    },
  ];

  /**
   * Reads `screens` through a function, so a test can add or replace displays after the runtime
   * has been made.
   */
  readonly displays = displaysFrom(() => this.screens);

  readonly capture: Capture = {
    // The kind of a source is the beginning of its id: "screen:1" is found for the type "screen"
    // and left out for "window". With no types asked for, nothing is found.
    sources: async ({ types }) => this.captureSources.filter(({ id }) => types.some((type) => id.startsWith(type))),
    accessStatus: () => this.mediaAccess,
  };

  /**
   * The callback looks up `app` when it runs. That matters, because this field is set before the
   * constructor has made the application.
   */
  private readonly windowList = new WindowList<MemoryContents>(() => this.app.reportAllWindowsClosed());

  readonly windows = {
    create: async (options: WindowOptions = {}): Promise<MemoryWindow> => {
      // Settled before the window exists, from the wanted place, the smallest size and the
      // displays of this moment.
      const bounds = initialBounds(options.bounds, options.minSize, this.displays);
      // A window has a frame unless the option is explicitly false; leaving it out counts as true.
      const surface = unseenSurface(options.frame !== false);
      const window = new ManagedWindow(this.createContents(options), surface, options, bounds, this.displays);
      this.windowList.add(window);
      return window;
    },
    createView: async (options: ViewOptions = {}): Promise<MemoryView> => {
      const view = new ManagedView(
        this.createContents(options),
        { moveTo: ignore, focus: ignore, setBounds: ignore },
        options,
      );
      // For tests to look through. Nothing here takes a view out again, so destroyed ones stay in
      // the list.
      this.views.push(view);
      this.windowList.addView(view);
      return view;
    },
    all: () => this.windowList.all(),
    holding: (contents: Contents) => this.windowList.holding(contents),
  };

  constructor(options: MemoryRuntimeOptions = {}) {
    // The process number keeps test processes that run side by side apart. Two runtimes in one
    // process share the folder unless they are given their own.
    const appData = options.appDataFolder ?? join(tmpdir(), `memory-runtime-${process.pid}`);
    this.desktop = options.desktop ?? new ScriptedDesktop();
    // Comes after the desktop, which it is given. `windows.all` is ready too, since fields are set
    // before the constructor's body runs, and as an arrow function it can be passed on alone.
    this.app = new MemoryApplication(
      {
        platform: options.platform ?? 'linux',
        arch: 'x64',
        args: options.args ?? [],
        folders: { app: options.appFolder ?? join(appData, 'app'), appData, downloads: join(appData, 'Downloads') },
      },
      this.desktop,
      this.windows.all,
    );
    this.dialogs = this.desktop.dialogs;
    this.secrets = this.desktop.secrets;
    // These two are arrow functions on the desktop, so they still write to its lists when called
    // through the runtime.
    this.createTray = this.desktop.createTray;
    this.notify = this.desktop.notify;
    // The name is asked for through a function, so a name the application gets later is the one
    // that counts.
    this.encryption = new KeyedEncryption(this.secrets, () => this.app.name);
  }

  /** The open window that shows one of the application's pages, such as "index.html". */
  windowShowing(page: string): MemoryWindow | undefined {
    // Compares the full address. A window whose first page is still loading isn't found, because
    // MemoryContents sets `navigation.url` after loadPage has finished.
    return this.windows.all().find(({ contents }) => contents.navigation.url === this.app.pageUrl(page));
  }

  private createContents({ bridge, partition }: ViewOptions): MemoryContents {
    return new MemoryContents(bridge, this.sessions.partition(partition), {
      platform: this.app.platform,
      door: this.bridge,
      // Wrapped so that the field is read at each load. A test can then assign another `loadPage`
      // and it also holds for pages that already exist.
      loadPage: (url, contents) => this.loadPage(url, contents),
    });
  }
}

export function createMemoryRuntime(options?: MemoryRuntimeOptions): MemoryRuntime {
  return new MemoryRuntime(options);
}
