import { readFile } from 'node:fs/promises';
import { join } from 'node:path';
import type { Contents, Displays, ViewOptions, WindowOptions, Windows } from '../../api';
import type { BaseApplication } from '../../common/BaseApplication';
import type { SessionList } from '../../common/BaseSession';
import type { BridgeDoor } from '../../common/BridgeDoor';
import { initialBounds } from '../../common/geometry';
import { ManagedView } from '../../common/ManagedView';
import { ManagedWindow } from '../../common/ManagedWindow';
import { WindowList } from '../../common/WindowList';
import type { ChromiumSession } from '../network/ChromiumSession';
import type { AppOrigin } from '../origin/AppOrigin';
import { BridgeTransport } from '../pages/BridgeTransport';
import { ChromiumContents } from '../pages/ChromiumContents';
import { guardClose } from '../pages/closeGuard';
import { watchConsole } from '../pages/pageConsole';
import { answerScreenRequests } from './screenSharing';
import type { Opened, WindowSystem } from './WindowSystem';

type ChromiumWindow = ManagedWindow<ChromiumContents>;

interface WindowWorld {
  app: BaseApplication;
  sessions: SessionList<ChromiumSession>;
  door: BridgeDoor;
  origin: AppOrigin;
  displays: Displays;
  system(): WindowSystem;
}

function colorOf(hex: string) {
  const [r = 255, g = 255, b = 255] = (hex.match(/[\da-f]{2}/gi) ?? []).map((part) => Number.parseInt(part, 16));
  return { r, g, b };
}

/** Puts a page, its bridge and a surface together into a window or a view. */
export class ChromiumWindows implements Windows {
  private readonly list = new WindowList<ChromiumContents>(() => this.world.app.reportAllWindowsClosed());

  constructor(private readonly world: WindowWorld) {}

  all(): ChromiumWindow[] {
    return this.list.all();
  }

  holding(contents: Contents): ChromiumWindow | undefined {
    return this.list.holding(contents);
  }

  create(options: WindowOptions = {}): Promise<ChromiumWindow> {
    return this.open({ bridge: options.bridge }, true, (opened, contents) => {
      const { displays } = this.world;
      const bounds = initialBounds(options.bounds, options.minSize, displays);
      const window = new ManagedWindow(contents, opened.asWindow(contents, options, bounds), options, bounds, displays);
      this.list.add(window);
      this.letPageSteer(window);
      if (options.backgroundColor) {
        contents.link.tell('Emulation.setDefaultBackgroundColorOverride', { color: colorOf(options.backgroundColor) });
      }
      return window;
    });
  }

  createView(options: ViewOptions = {}): Promise<ManagedView<ChromiumContents>> {
    return this.open(options, false, (opened, contents) => {
      contents.agent.on('close', () => contents.destroy());
      const view = new ManagedView(contents, opened.asView(contents), options);
      this.list.addView(view);
      return view;
    });
  }

  private async open<Holder>(
    { bridge, partition }: ViewOptions,
    isWindow: boolean,
    assemble: (opened: Opened, contents: ChromiumContents) => Holder,
  ): Promise<Holder> {
    const { app, sessions } = this.world;
    const script = bridge && (await readFile(join(app.folder('app'), 'bridge', `${bridge}.js`), 'utf8'));
    await app.whenReady();
    const system = this.world.system();
    const session = sessions.partition(partition);
    const release = session.hold();
    let contents: ChromiumContents | undefined;
    try {
      const engine = await session.engine();
      const opened = await system.open(engine, isWindow);
      const guardsClose = isWindow && !system.isHeadless;
      contents = new ChromiumContents(engine, opened.page, {
        bridge,
        session,
        guardsClose,
        openToolsPage: () => system.openFramed(engine),
      });
      contents.once('destroyed', release);
      const holder = assemble(opened, contents);
      await Promise.all([
        this.equip(contents, session, system),
        bridge && this.connect(contents, bridge, script ?? ''),
      ]);
      if (app.hasQuit) throw new Error('closed');
      return holder;
    } catch (error) {
      if (contents) contents.destroy();
      else release();
      throw error;
    }
  }

  private equip(contents: ChromiumContents, session: ChromiumSession, system: WindowSystem): Promise<unknown> {
    const { app } = this.world;
    watchConsole(contents.link, (level, text) => app.emit('pageConsole', { level, text, from: contents }));
    contents.on('crashed', () => app.emit('trouble', `The page ${contents.navigation.url.split(/[?#]/)[0]} crashed.`));
    guardClose(contents.page, system.isHeadless, () => this.holding(contents)?.close());
    answerScreenRequests(contents, session, system);
    contents.once('destroyed', () => session.sessionCookies.pageCloses(contents.engine.browser));
    return Promise.all([
      session.sessionCookies.pageOpened(contents.engine.browser),
      contents.install(),
      contents.refusals.watch(contents.engine, contents, {
        trusts: (error) => app.trusts(error),
        trouble: (sentence) => app.emit('trouble', sentence),
      }),
    ]);
  }

  private connect(contents: ChromiumContents, bridge: string, script: string): Promise<unknown> {
    const { app, door, origin } = this.world;
    const from = { contents, bridge };
    const transport = new BridgeTransport(contents.link, (mode, channel, args) =>
      door.deliver({ from, mode, channel, args }),
    );
    contents.transport = transport;
    transport.on('trouble', (sentence) => app.emit('trouble', sentence));
    transport.on('windowCommand', (name, [key]) => {
      const window = this.all().find((other) => other.contents === contents);
      if (name === 'watch') window?.emit('pageStateChanged');
      else if (name === 'reportMenuShown') window?.emit('menuWillShow');
      else if (name === 'activateMenuItem') window?.activateMenuItem(String(key));
      else if (name === 'minimize' || name === 'toggleMaximize' || name === 'close') window?.[name]();
    });
    contents.link.once(
      'closed',
      origin.answerCalls(transport.key, (text) => transport.answerSync(text)),
    );
    return transport.install(bridge, script);
  }

  private letPageSteer(window: ChromiumWindow): void {
    const { contents } = window;
    contents.agent.on('close', () => window.close());
    contents.agent.on('toggleMaximize', () => window.toggleMaximize());
    window.on('pageStateChanged', () => contents.transport?.post(['window', window.pageState]));
  }
}
