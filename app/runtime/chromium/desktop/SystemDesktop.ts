/*
 * Gathers what an application needs of a Linux desktop into one set of parts. The bus connection
 * and the notification service are made at first use and then shared, while each tray gets a
 * connection of its own. File dialogs try the portal, then zenity, then the application's own
 * window. Closing waits for a last plain message, then aborts one signal that closes the
 * connections and is also handed to zenity.
 */
import type { FileDialog, Image, Notice, Tray, Windows } from '../../api';
import type { BaseApplication } from '../../common/BaseApplication';
import type { DesktopParts } from '../../common/DesktopParts';
import type { ManagedWindow } from '../../common/ManagedWindow';
import { ignore, messageOf } from '../../common/promises';
import { Bus } from './Bus';
import { BusTray } from './BusTray';
import { credentialStore } from './credentialStore';
import { OwnDialogs } from './dialogs/OwnDialogs';
import { passKeyboard } from './dialogs/passKeyboard';
import { showPlainBox } from './dialogs/plainBox';
import { askPortal, askZenity, type ChooserKind } from './dialogs/systemChoosers';
import { installPackage } from './installing';
import { autostartEntry } from './logInStart';
import { Notifications } from './notifications';
import { openWithSystem } from './opening';

/** Keeps a result, but not a failure: the service may be there the next time. */
function lazily<Value>(make: () => Promise<Value>): () => Promise<Value> {
  let made: Promise<Value> | undefined;
  return () => {
    // The promise itself is kept, so callers that come while the first attempt is under way share
    // it instead of starting another.
    made ??= make().catch((error) => {
      made = undefined;
      throw error;
    });
    return made;
  };
}

/** The real desktop. Nothing of it is touched before it is first asked for. */
export class SystemDesktop {
  readonly parts: DesktopParts;
  private readonly ending = new AbortController();
  private telling: Promise<void> | undefined;
  private readonly bus = lazily(() => this.connect());
  private readonly notifications = lazily(async () => Notifications.on(await this.bus()));
  private readonly ownDialogs = new OwnDialogs(
    () => this.world().windows,
    () => this.world().app.pageUrl('dialog.html'),
  );

  /**
   * The world is given as a function and asked anew at each use, so windows opened later are found
   * too.
   */
  constructor(private readonly world: () => { app: BaseApplication; windows: Windows }) {
    this.parts = {
      dialogs: {
        message: (box) =>
          passKeyboard(box.isUnasked ? undefined : this.windowInUse(), () => this.ownDialogs.message(box)),
        // The caller gets the failure, while close waits for a copy that can't fail.
        tellPlainly: (title, text) => {
          const telling = this.tellPlainly(title, text);
          this.telling = telling.catch(ignore);
          return telling;
        },
        saveFile: (dialog) => this.choose('saveFile', dialog),
        chooseFolder: (dialog) => this.choose('chooseFolder', dialog),
      },
      secrets: credentialStore,
      createTray: (icon) => this.createTray(icon),
      notify: (notice) => this.notify(notice),
      open: openWithSystem,
      install: installPackage,
      logInStart: autostartEntry(() => this.world().app),
    };
  }

  private async connect(): Promise<Bus> {
    const bus = await Bus.connect();
    this.ending.signal.addEventListener('abort', () => bus.close());
    return bus;
  }

  private windowInUse(): ManagedWindow | undefined {
    return this.world()
      .windows.all()
      .find(({ state }) => state.isFocused) as ManagedWindow | undefined;
  }

  /**
   * Each catch moves on to the next chooser, also when there is no bus at all. Only a failure does
   * so: a chooser that resolves with undefined ends the chain, and the user isn't asked twice.
   */
  private choose(kind: ChooserKind, dialog: FileDialog): Promise<string | undefined> {
    // Looked up before a dialog opens, since the dialog may take the focus.
    const window = this.windowInUse();
    // Not every surface has this method. Without it stopWaiting is undefined, and finally then
    // just passes the result on.
    const stopWaiting = window?.surface.expectDialog?.(dialog.title);
    return passKeyboard(window, () =>
      this.bus()
        .then((bus) => askPortal(bus, kind, dialog, window?.surface.portalName))
        .catch(() => askZenity(kind, dialog, this.ending.signal))
        .catch(() => this.ownDialogs[kind](dialog)),
    ).finally(stopWaiting);
  }

  private async createTray(icon: Image): Promise<Tray> {
    let tray: BusTray | undefined;
    try {
      const { app } = this.world();
      // Not the shared bus: destroying a tray closes its connection, which would cut off the
      // notifications as well.
      tray = new BusTray(await this.connect(), app.name);
      // The tray is kept even so, as it registers itself when a panel turns up.
      if (!(await tray.appear(icon))) app.emit('trouble', 'This desktop has no tray yet: no panel offers one.');
      return tray;
    } catch (error) {
      tray?.destroy();
      throw new Error(`This desktop has no tray: ${messageOf(error)}`);
    }
  }

  private async tellPlainly(title: string, text: string): Promise<void> {
    if (!(await showPlainBox(title, text))) await this.notify({ title, body: text });
  }

  private async notify(notice: Notice) {
    try {
      return await (await this.notifications()).show(this.world().app.name, notice);
    } catch (error) {
      throw new Error(`This desktop shows no notifications: ${messageOf(error)}`);
    }
  }

  /** What is said at the end, such as that the engine is lost, may need a second way to reach the user. */
  async close(): Promise<void> {
    // Has to come before the abort, which would close the bus under a message that is still being
    // sent as a notification.
    await this.telling;
    this.ending.abort();
  }
}
