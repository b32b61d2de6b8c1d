/*
 * Shows message boxes and file choosers in windows of the application's own. Each dialog goes
 * through `inWindow`, which creates a window, loads the page and hands over an `ask` that draws
 * content and waits for one answer. A message asks once, while `browse` asks again in the same
 * window until the user has settled on a path or cancelled. However the talk ends, the window is
 * destroyed. A closed window or an aborted signal counts as no answer, which becomes the cancel
 * button for a message and `undefined` for a chooser.
 */
import { existsSync, readdirSync, statSync } from 'node:fs';
import { homedir } from 'node:os';
import { basename, dirname, join, resolve } from 'node:path';
import type { Dialogs, FileDialog, MessageBox, Size, Windows } from '../../../api';
import { centered } from '../../../common/geometry';
import type { ManagedWindow } from '../../../common/ManagedWindow';
import { ignore } from '../../../common/promises';
import { awaitAnswer, type DialogAnswer, type DialogContent, drawDialog } from './dialogPage';

const LABELS = { cancel: 'Cancel', replace: 'Replace', parentFolder: 'Parent folder', fileName: 'File name' };

/** Answers nothing once the window has been closed. */
type Ask = (content: DialogContent) => Promise<DialogAnswer | undefined>;

/**
 * A link to a folder counts as one, since `statSync` follows it. A path that is missing or cannot
 * be looked at throws, and counts as none.
 */
function isFolder(path: string): boolean {
  try {
    return statSync(path).isDirectory();
  } catch {
    return false;
  }
}

/**
 * A folder that cannot be read looks empty instead of failing, so the user can still walk back up
 * from it.
 */
function foldersIn(folder: string): string[] {
  try {
    const names = readdirSync(folder).filter((name) => !name.startsWith('.') && isFolder(join(folder, name)));
    return names.sort((a, b) => a.localeCompare(b));
  } catch {
    return [];
  }
}

/**
 * Climbs until something exists: `/home/u/gone/a.pdf` gives `/home/u` where `gone` is missing. The
 * root is its own `dirname`, which ends the climb.
 */
function nearestFolder(path: string): string {
  return isFolder(path) || dirname(path) === path ? path : nearestFolder(dirname(path));
}

/** Dialogs in small windows, which work on every desktop. The application's page and bridge "dialog" give them its look. */
export class OwnDialogs implements Omit<Dialogs, 'tellPlainly'> {
  constructor(
    private readonly windows: () => Windows,
    private readonly pageUrl: () => string,
  ) {}

  async message(box: MessageBox): Promise<number> {
    const { title, buttons, defaultButton = 0, cancelButton = buttons.length - 1, isUnasked = false } = box;
    const texts = { title, heading: box.message || title, detail: box.detail ?? '' };
    const answer = await this.inWindow(box, { width: 440, height: 200 }, (ask) =>
      ask({ ...texts, buttons, defaultButton, cancelButton, isUnasked }),
    );
    return answer?.button ?? cancelButton;
  }

  saveFile(dialog: FileDialog): Promise<string | undefined> {
    const path = resolve(dialog.defaultPath ?? homedir());
    // An empty name still shows the field, for the user to fill in. `undefined`, as `chooseFolder`
    // passes it, means that there is no field and a folder is wanted.
    return this.browse(dialog, nearestFolder(path), isFolder(path) ? '' : basename(path));
  }

  chooseFolder(dialog: FileDialog): Promise<string | undefined> {
    return this.browse(dialog, nearestFolder(resolve(dialog.defaultPath ?? homedir())), undefined);
  }

  private browse(dialog: FileDialog, firstFolder: string, firstName: string | undefined): Promise<string | undefined> {
    const { title, labels = LABELS, buttonLabel = 'OK' } = dialog;
    return this.inWindow(dialog, { width: 520, height: 440 }, async (ask) => {
      let folder = firstFolder;
      let name = firstName;
      // The one path that the user has been warned about. Another name typed after the warning
      // does not match it and is checked afresh.
      let toReplace: string | undefined;
      for (;;) {
        const inside = foldersIn(folder).map((child) => ({ name: child, label: `${child}/` }));
        const answer = await ask({
          title,
          heading: folder,
          detail: '',
          folders: [
            ...(dirname(folder) === folder ? [] : [{ name: '..', label: `↑ ${labels.parentFolder}` }]),
            ...inside,
          ],
          field: name === undefined ? undefined : { label: labels.fileName, value: name },
          buttons: [labels.cancel, toReplace ? labels.replace : buttonLabel],
          defaultButton: 1,
          cancelButton: 0,
        });
        if (!answer || answer.button === 0) return undefined;
        // A name of blanks alone would be a file that nobody finds.
        const typed = answer.text.trim();
        // A pressed folder goes before the typed name, and `..` leads to the parent. A typed
        // absolute path replaces the current folder altogether.
        const path = resolve(folder, answer.folder ?? typed);
        if (name !== undefined) name = typed;
        if (answer.folder === undefined) {
          if (name === undefined) return folder;
          // A name such as `x/a.pdf` is not free while `x` is missing: the dialog then stays in
          // the nearest folder and keeps `a.pdf` in the field.
          const isFree = !existsSync(path) && isFolder(dirname(path));
          if (isFree || path === toReplace) return path;
          // Typing the name of a folder opens it, and the field goes back to the name first
          // offered.
          name = isFolder(path) ? firstName : basename(path);
        }
        // A file that exists takes a second press, on a button that then says what it will do.
        toReplace = existsSync(path) && !isFolder(path) ? path : undefined;
        folder = nearestFolder(path);
      }
    });
  }

  private async inWindow<Result>(
    { parent: over, isUnasked, signal }: Pick<MessageBox, 'parent' | 'isUnasked' | 'signal'>,
    size: Size,
    talk: (ask: Ask) => Promise<Result>,
  ) {
    const { isVisible = false, isMinimized = false, isFocused = false } = over?.state ?? {};
    // A window out of sight keeps its dialogs there, and any other comes forward with them.
    const parent = (isUnasked ? isFocused : isVisible && !isMinimized) ? over : undefined;
    const window = await this.windows().create({
      bridge: 'dialog',
      parent,
      icon: (over as ManagedWindow | undefined)?.icon,
      bounds: size,
      resizable: false,
      minimizable: false,
    });
    const show = () => (isUnasked ? window.showAside() : window.show());
    const ask = async (content: DialogContent) => {
      const { contents } = window;
      // The answer is listened for before the drawing has finished, as the user may be quick. Both
      // calls can fail when the window closes. The failed drawing ends the talk, and the `catch`
      // keeps the other failure from being left unhandled.
      const drawing = contents.call(drawDialog, content);
      const answer = contents.call(awaitAnswer).catch(ignore);
      const height = await drawing;
      // Only the first drawing places and shows the window. Later ones leave it where the user may
      // have moved it.
      if (window.state.isVisible) return answer;
      // A list of folders keeps the given size, whatever its length. A message takes the height
      // that its text needs.
      const fitted = content.folders ? size : { ...size, height };
      window.setBounds(parent ? centered(fitted, parent.bounds()) : fitted);
      show();
      return answer;
    };
    // Also for a window that is still hidden, as at the start: shown later, it would bury the question that it waits on.
    const stopFollowing = over?.on('focus', () => window.state.isVisible && show());
    const close = () => window.destroy();
    signal?.addEventListener('abort', close);
    try {
      // The signal may have been aborted before the listener was there, even while the window was
      // being created, and the event does not come again.
      if (signal?.aborted) return undefined;
      await window.contents.load(this.pageUrl());
      return await talk(ask);
    } catch (error) {
      // Calls into the page fail once its window is closed, which here only means that nobody
      // answered. Other errors go on to the caller.
      if (!window.state.isClosed) throw error;
      return undefined;
    } finally {
      stopFollowing?.();
      signal?.removeEventListener('abort', close);
      // Runs also after the user or the signal has closed the window, so `destroy` has to bear a
      // second call.
      close();
    }
  }
}
