/*
 * Plays the user's desktop for tests: whatever the runtime asks of it is kept in a list, and
 * nothing leaves the process. Dialogs take their answers from a script, trays and notices are
 * objects on which a test can act as the user, and the log-in entry is a single field. The
 * functions of ScriptedDesktop are arrow functions, so the runtime can hand them on without the
 * object.
 */
import type { Dialogs, FileDialog, Image, MenuItem, MessageBox, Notice, ShownNotice, Tray } from '../api';
import type { DesktopParts } from '../common/DesktopParts';
import { Emitter } from '../common/Emitter';
import { usableItems } from '../common/menus';
import { MemorySecrets } from './secretStores';

/** Records every dialog and answers it from `script`; left alone, the user cancels everything. */
export class ScriptedDialogs implements Dialogs {
  readonly messages: MessageBox[] = [];
  readonly fileDialogs: FileDialog[] = [];
  /** What was said without the engine. */
  readonly plainTexts: string[] = [];
  /**
   * Looked up at the moment a dialog opens, so a test can change the answers between two dialogs.
   * Each function may be left out on its own.
   */
  script: {
    message?(box: MessageBox): number | Promise<number>;
    saveFile?(dialog: FileDialog): string | undefined | Promise<string | undefined>;
    chooseFolder?(dialog: FileDialog): string | undefined | Promise<string | undefined>;
  } = {};

  async message(box: MessageBox): Promise<number> {
    this.messages.push(box);
    // Without a named cancel button the last one counts: three buttons give index 2.
    const { cancelButton = box.buttons.length - 1, signal } = box;
    // Stands for a dialog that the host closes itself. Without a signal this promise stays open
    // and the script decides alone.
    const closed = new Promise<number>((resolve) => signal?.addEventListener('abort', () => resolve(cancelButton)));
    // A script that returns a waiting promise holds the dialog open until it answers or the signal
    // aborts. With no script the cancel button wins at once.
    return Promise.race([this.script.message?.(box) ?? cancelButton, closed]);
  }

  async tellPlainly(_title: string, text: string): Promise<void> {
    this.plainTexts.push(text);
  }

  async saveFile(dialog: FileDialog): Promise<string | undefined> {
    this.fileDialogs.push(dialog);
    // No script gives undefined, which stands for a cancelled dialog.
    return this.script.saveFile?.(dialog);
  }

  async chooseFolder(dialog: FileDialog): Promise<string | undefined> {
    this.fileDialogs.push(dialog);
    return this.script.chooseFolder?.(dialog);
  }
}

export class ClickableTray extends Emitter<{ click: [] }> implements Tray {
  toolTip = '';
  menu: MenuItem[] = [];
  isDestroyed = false;

  constructor(public icon: Image) {
    super();
  }

  setIcon(icon: Image): void {
    this.icon = icon;
  }

  setToolTip(text: string): void {
    this.toolTip = text;
  }

  setMenu(menu: MenuItem[]): void {
    this.menu = menu;
  }

  destroy(): void {
    // Just noted; the tray stays in the desktop's list, where a test can still see that it was
    // destroyed.
    this.isDestroyed = true;
  }

  choose(idOrLabel: string): void {
    // Searches what a user could click: hidden and disabled items are left out along with all
    // below them, and an item with a submenu is replaced by its children. Where several fit, the
    // first in menu order is taken.
    const item = [...usableItems(this.menu).values()].find(({ id, label }) => id === idOrLabel || label === idOrLabel);
    // Throws so that a test which picks a missing or disabled item fails here, and not later for
    // want of an effect.
    if (!item) throw new Error(`The tray offers no "${idOrLabel}"`);
    item.click?.();
  }
}

export class RecordedNotice extends Emitter<{ click: []; action: [index: number]; closed: [] }> implements ShownNotice {
  constructor(readonly notice: Notice) {
    super();
  }

  close(): void {
    this.emit('closed');
  }
}

/** A desktop that only takes notes, for either form of the runtime. */
export class ScriptedDesktop implements DesktopParts {
  readonly dialogs = new ScriptedDialogs();
  readonly secrets = new MemorySecrets();
  readonly notices: RecordedNotice[] = [];
  readonly trays: ClickableTray[] = [];
  /** Addresses and paths that were handed to the system. */
  readonly opened: string[] = [];
  readonly installations: { packageFile: string; thenRun: readonly string[] }[] = [];
  /** The arguments of the log-in entry, while there is one. */
  logInEntry: string[] | undefined;

  readonly logInStart = {
    // An entry without arguments is an empty array and still counts as enabled; only undefined
    // means that there is none.
    isEnabled: async () => this.logInEntry !== undefined,
    set: async (isOn: boolean, args: string[] = []) => {
      this.logInEntry = isOn ? args : undefined;
    },
  };

  /**
   * `void` drops the new length that `push` returns, so the promise resolves to undefined.
   */
  readonly open = async (target: string) => void this.opened.push(target);

  readonly install = (packageFile: string, thenRun: readonly string[]) =>
    void this.installations.push({ packageFile, thenRun });

  readonly createTray = async (icon: Image) => {
    const tray = new ClickableTray(icon);
    this.trays.push(tray);
    return tray;
  };

  readonly notify = async (notice: Notice) => {
    const shown = new RecordedNotice(notice);
    this.notices.push(shown);
    return shown;
  };
}
