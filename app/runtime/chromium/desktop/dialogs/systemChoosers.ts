/*
 * Asks the desktop for a file or folder, either through its portal on the bus or by starting
 * `zenity`. Both ways give a path, or `undefined` when the user cancels, and reject when the
 * chooser cannot be had, so that a caller can turn to another.
 */
import { execFile } from 'node:child_process';
import { randomBytes } from 'node:crypto';
import { basename, dirname } from 'node:path';
import { fileURLToPath } from 'node:url';
import type { FileDialog } from '../../../api';
import { deferred } from '../../../common/promises';
import type { Bus, Endpoint } from '../Bus';
import { utf8Environment } from '../utf8Environment';

export type ChooserKind = 'saveFile' | 'chooseFolder';

export const PORTAL: Endpoint = {
  destination: 'org.freedesktop.portal.Desktop',
  path: '/org/freedesktop/portal/desktop',
  interface: 'org.freedesktop.portal.FileChooser',
};

/**
 * `pdf` becomes `*.pdf`, while `*` stays as it is.
 */
const patternsOf = (extensions: string[]) =>
  extensions.map((extension) => (extension === '*' ? '*' : `*.${extension}`));

/**
 * For saving, `/d/a.pdf` is split into the folder `/d` and the name `a.pdf`; for choosing a
 * folder, the whole path is where it starts. The folder travels as bytes that end in a zero.
 */
function portalOptions(bus: Bus, kind: ChooserKind, { buttonLabel, defaultPath, filters = [] }: FileDialog): object {
  const isSaving = kind === 'saveFile';
  const folder = defaultPath && (isSaving ? dirname(defaultPath) : defaultPath);
  const kinds = filters.map(({ name, extensions }) => [name, patternsOf(extensions).map((pattern) => [0, pattern])]);
  return {
    ...(buttonLabel && { accept_label: bus.variant('s', buttonLabel) }),
    ...(folder && { current_folder: bus.variant('ay', Buffer.from(`${folder}\0`)) }),
    ...(isSaving && defaultPath && { current_name: bus.variant('s', basename(defaultPath)) }),
    ...(isSaving ? { filters: bus.variant('a(sa(us))', kinds) } : { directory: bus.variant('b', true) }),
  };
}

/** Fails where the desktop has no portal. `parent` is the window that the dialog stays above, as portals name it. */
export async function askPortal(
  bus: Bus,
  kind: ChooserKind,
  dialog: FileDialog,
  parent = '',
): Promise<string | undefined> {
  // Responses to other requests arrive at the same listener. The random token at the end of the
  // request's path tells this one apart.
  const token = `t${randomBytes(8).toString('hex')}`;
  const answer = deferred<string | undefined>();
  // Subscribed before the call, since a response that came before the listener would be lost and
  // the promise would never settle.
  const off = await bus.onSignal('org.freedesktop.portal.Request', 'Response', ([code, results], path) => {
    if (!path.endsWith(`/${token}`)) return;
    answer.resolve(code === 0 ? (results as { uris?: { value: string[] } }).uris?.value[0] : undefined);
  });
  try {
    const options = { ...portalOptions(bus, kind, dialog), handle_token: bus.variant('s', token) };
    await bus.call(PORTAL, kind === 'saveFile' ? 'SaveFile' : 'OpenFile', ['ssa{sv}', parent, dialog.title, options]);
    const uri = await answer.promise;
    // The portal names files by URI, so `%20` has to become a blank again.
    return uri && fileURLToPath(uri);
  } finally {
    off();
  }
}

/** Fails where the program is not installed. */
export async function askZenity(
  kind: ChooserKind,
  dialog: FileDialog,
  signal: AbortSignal,
): Promise<string | undefined> {
  const { title, defaultPath, filters = [] } = dialog;
  // The slash after a folder's path makes the chooser open that folder instead of marking it
  // within its parent.
  const args = [
    '--file-selection',
    `--title=${title}`,
    ...(kind === 'saveFile' ? ['--save', '--confirm-overwrite'] : ['--directory']),
    ...(defaultPath ? [`--filename=${defaultPath}${kind === 'saveFile' ? '' : '/'}`] : []),
    ...filters.map(({ name, extensions }) => `--file-filter=${name} | ${patternsOf(extensions).join(' ')}`),
  ];
  const env = await utf8Environment();
  return new Promise((resolve, reject) => {
    // Exit code 1 is the user's cancelling, and an abort ends the program with an error of its
    // own; both mean no choice. Only the output's final line break is cut off, as blanks can
    // belong to a name.
    execFile('zenity', args, { signal, env }, (error, output) => {
      if (!error) resolve(output.replace(/\n$/, ''));
      else if (error.code === 1 || signal.aborted) resolve(undefined);
      else reject(error);
    });
  });
}
