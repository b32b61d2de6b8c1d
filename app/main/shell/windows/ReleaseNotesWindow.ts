/*
 * Shows the release notes in a small panel above its parent window. The notes are read from a
 * Markdown file chosen by the current language, tidied into plain text and handed over with the
 * other texts by element id. WindowManagementService keeps no record of this window, so every call
 * builds another one.
 */
import { join } from 'node:path';
import type { AppWindow } from '../../../runtime/api';
import { Window } from '../../../shared/records';
import { container, TYPES } from '../container';
import { buildCentredWindow, FIXED_PANEL } from './buildWindow';
import { showFilledWindow } from './showFilledWindow';

async function readReleaseNotes(language: string): Promise<string> {
  const file = join(container.get(TYPES.ConfigService).applicationPath, `release-notes.${language}.md`);
  const bytes = await container.get(TYPES.FileService).readFile(file);
  // Turns Windows line ends and br tags of either case into plain newlines, and \" into a bare
  // quote: "a<BR/>b" becomes two lines.
  return bytes
    .toString()
    .replace(/\r\n|<br\s*\/?>/gi, '\n')
    .replaceAll('\\"', '"');
}

export const ReleaseNotesWindow = {
  async showWindow(parent: AppWindow): Promise<void> {
    const { t, language } = container.get(TYPES.I18n).i18n;
    const window = await buildCentredWindow(
      { width: 468, height: 440 },
      { ...FIXED_PANEL, parent, movable: false, alwaysOnTop: true },
    );
    window.once('blur', () => window.close());
    await showFilledWindow(window, Window.ReleaseNotes, async () => ({
      title: t('list_of_changes'),
      texts: {
        'release-notes-area': await readReleaseNotes(language),
        list_change_title: `${t('release-notes-window-list-of-changes')}: `,
        'release-notes-button': t('release-notes-window-close'),
      },
    }));
  },
};
