// The real host as a process of a story: only the desktop around it is scripted, and the story can reach inside.
import { existsSync } from 'node:fs';
import { join } from 'node:path';
import { runHostProcess } from '../../app/main/runHostProcess';
import { container, TYPES } from '../../app/main/shell/container';
import { AboutWindow } from '../../app/main/shell/windows/AboutWindow';
import { ReleaseNotesWindow } from '../../app/main/shell/windows/ReleaseNotesWindow';
import { createChromiumRuntime } from '../../app/runtime/chromium';
import { OwnDialogs } from '../../app/runtime/chromium/desktop/dialogs/OwnDialogs';
import { writeWhole } from '../../app/runtime/common/writeWhole';
import { cheaperStart } from '../../app/runtime/testing/cheaperStart';
import { ScriptedDesktop } from '../../app/runtime/testing/ScriptedDesktop';
import { fileSecrets } from '../../app/runtime/testing/secretStores';
import { drawDevices } from './mediaSwitches';

export interface StoryHostOptions {
  appFolder: string;
  appDataFolder: string;
  headless: boolean;
  hasCredentialStore: boolean;
  hasDevices: boolean;
  splashMs: number;
  hasNetworkLog: boolean;
  hasAllFrames: boolean;
  /** The source of a function that is given the scope before the host starts. */
  prepare?: string;
}

export type HostScope = typeof scope;
export type HostQuestion = { id: number; source: string; argument: unknown };
export type HostReport =
  | { kind: 'engine'; url: string }
  | { kind: 'started' }
  | { kind: 'relaunch' }
  | { kind: 'answer'; id: number; result?: unknown; error?: string };

/** With half the pixels of a usual screen a story takes a tenth less processor time: nothing but it paints them. */
const SMALLER_SCREEN = '--screen-info={1280x800}';

/** As on a laptop that saves its battery: with half the frames a second a story takes a thirtieth less processor time. */
const FEWER_FRAMES = { performance_tuning: { battery_saver_mode: { state: 3 } } };

const options: StoryHostOptions = JSON.parse(process.env.STORY_HOST ?? '');
const browserState = join(options.appDataFolder, 'Nerlo-Cordo/engine/Local State');
if (!options.hasAllFrames && !existsSync(browserState)) writeWhole(browserState, JSON.stringify(FEWER_FRAMES));
const report = (message: HostReport) => void (process.connected && process.send?.(message));

const desktop = new ScriptedDesktop();
desktop.secrets.condition = 'broken';
const runtime = createChromiumRuntime({
  appFolder: options.appFolder,
  appDataFolder: options.appDataFolder,
  headless: options.headless,
  desktop: options.hasCredentialStore
    ? { ...desktop, secrets: fileSecrets(join(options.appDataFolder, 'credential-store.json')) }
    : desktop,
  browserSwitches: [
    '--remote-debugging-port=0',
    ...cheaperStart,
    ...(options.headless ? [SMALLER_SCREEN] : []),
    ...(options.hasDevices ? [drawDevices(4)] : []),
    ...(options.hasNetworkLog ? [`--log-net-log=${join(options.appDataFolder, 'network.json')}`] : []),
  ],
  exit: (code) => process.exit(code || process.exitCode),
  relaunch: () => report({ kind: 'relaunch' }),
});
/** What the script of the desktop can hand a question on to, so that it shows. */
const ownDialogs = new OwnDialogs(
  () => runtime.windows,
  () => runtime.app.pageUrl('dialog.html'),
);
const scope = { container, TYPES, runtime, desktop, ownDialogs, AboutWindow, ReleaseNotesWindow };

function run(source: string, argument?: unknown): unknown {
  return new Function('scope', 'argument', '__name', `return (${source})(scope, argument)`)(
    scope,
    argument,
    // The compiler wraps named inner functions in this helper of its own.
    (inner: unknown) => inner,
  );
}

process.on('message', async ({ id, source, argument }: HostQuestion) => {
  try {
    report({ kind: 'answer', id, result: await run(source, argument) });
  } catch (error) {
    report({ kind: 'answer', id, error: error instanceof Error ? error.message : String(error) });
  }
});

if (options.prepare) run(options.prepare);
void runtime.app.whenReady().then(async () => report({ kind: 'engine', url: await runtime.debuggingUrl() }));
void runHostProcess(runtime, { splashMs: options.splashMs }).then((started) => started && report({ kind: 'started' }));
