import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import type { Application, DesktopRuntime } from '../runtime/api';
import { buildRecord } from '../shared/buildSettings';
import type { Container } from '../shared/container';
import { bindServices } from './bindServices';
import { HIDDEN_SWITCH } from './services/auto-launch/BaseAutoLaunch';
import {
  LAUNCHER_FILE,
  PACKAGE_RECORD_FILE,
  type PackageRecord,
  parsePackageRecord,
} from './shell/config/packageRecord';
import { container, TYPES } from './shell/container';
import { followApplicationLifecycle } from './shell/entry/applicationLifecycle';
import { askAboutOtherComputer } from './shell/entry/askAboutOtherComputer';
import { onApplicationReady, type ReadyStep } from './shell/entry/onApplicationReady';
import { getQuitFlag } from './shell/entry/quitFlag';
import { BEFORE_THE_LOCK, buildServices } from './shell/entry/startOrder';
import { tellPlainly } from './shell/windows/tellPlainly';

export interface StartOptions {
  /** A development run keeps the runtime's own user-data folder, away from that of an installed application. */
  isDevelopmentRun?: boolean;
  /** 0 for no splash. */
  splashMs?: number;
}

/**
 * Starts the application on a runtime. Settles when the main window is shown or, where another instance runs, when
 * this one has quit. Fails when the runtime or the main window can't start.
 */
export async function bootstrapMainProcess(
  runtime: DesktopRuntime,
  { isDevelopmentRun = buildRecord.isDev, splashMs = 1500 }: StartOptions = {},
): Promise<Container> {
  const { app } = runtime;
  const record = parsePackageRecord(readFileSync(join(app.folder('app'), PACKAGE_RECORD_FILE)));
  if (!isDevelopmentRun) adoptIdentity(app, record);
  if (record.packaged) app.launcher = join(app.folder('app'), '..', LAUNCHER_FILE);
  bindServices(runtime, isDevelopmentRun);
  buildServices(BEFORE_THE_LOCK);
  followApplicationLifecycle(app);
  // Who has just logged in clicks at once, long before there is a window to bring forward.
  let isCalled = false;
  app.on('secondStart', (args) => {
    isCalled ||= !args.includes(HIDDEN_SWITCH);
  });

  try {
    if (await app.takeSingleInstance()) await start(app, { record, splashMs, wasCalled: () => isCalled });
    else if (app.otherComputer) await askAboutOtherComputer(app, app.otherComputer);
    else await leaveToRunningInstance(app);
  } catch (error) {
    // A quit in the middle of the start cuts off whatever was waiting.
    if (getQuitFlag()) return container;
    container.get(TYPES.Logger).error('The application cannot start:', error);
    await tellPlainly('start-failed', error instanceof Error ? error.message : String(error));
    throw error;
  }
  return container;
}

/** Comes before every service: all of their files lie in this folder. */
function adoptIdentity(app: Application, { name }: PackageRecord): void {
  if (name) {
    app.name = name;
    app.setUserDataFolder(join(app.folder('appData'), name));
  } else {
    console.warn(
      'The name property in the package.json does not exist, which may lead to an incorrect path to userData',
    );
  }
}

async function leaveToRunningInstance(app: Application): Promise<void> {
  container.get(TYPES.Logger).info('Another instance is running: this second start ends');
  console.info('Nerlo-Cordo is running already, and was asked to show its window.');
  // Its window has come forward where nobody sees it. Who has just logged in has not asked for one.
  if (app.otherScreen && !app.args.includes(HIDDEN_SWITCH)) await tellPlainly('runs-elsewhere', app.otherScreen);
  await app.quit();
}

async function start(app: Application, facts: Omit<ReadyStep, 'secretsSettled'>): Promise<void> {
  // The credential store is asked while the engine and the main window start, so that the waits overlap.
  const secretsSettled = Promise.all([
    container.get(TYPES.PageEncryptionService).prepare(),
    container.get(TYPES.CertificateStorageService).initialized,
  ]);
  await app.start();
  await onApplicationReady({ ...facts, secretsSettled });
}
