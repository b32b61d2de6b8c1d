/*
 * Gives a test its own D-Bus daemon and lets it stand in for services there. `startBus` writes a
 * configuration into a temporary folder, starts the daemon and publishes its address through an
 * environment variable, so await it before `offer` or anything else that connects.
 */
import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { onTestFinished, vi } from 'vitest';
import { BUS_ITSELF, Bus, type Endpoint, type Methods } from '../chromium/desktop/Bus';

export type Properties = Record<string, { value: unknown }>;
export type MenuLayout = [id: number, Properties, { value: MenuLayout }[]];

/** A session bus for this test, named in the environment. It starts none of the machine's own services. */
export async function startBus(): Promise<void> {
  const folder = mkdtempSync(join(tmpdir(), 'bus-'));
  const config = join(folder, 'bus.conf');
  const policy =
    '<policy context="default"><allow send_destination="*"/><allow eavesdrop="true"/><allow own="*"/></policy>';
  writeFileSync(config, `<busconfig><type>session</type><listen>unix:dir=${folder}</listen>${policy}</busconfig>`);
  const daemon = spawn('dbus-daemon', [`--config-file=${config}`, '--print-address', '--nofork'], {
    stdio: ['ignore', 'pipe', 'ignore'],
  });
  // Registered before the wait for the address, so the daemon and its folder go even when that
  // wait fails.
  onTestFinished(() => {
    vi.unstubAllEnvs();
    daemon.kill();
    rmSync(folder, { recursive: true, force: true });
  });
  // The first chunk of output is taken as the whole address, without its line end.
  vi.stubEnv('DBUS_SESSION_BUS_ADDRESS', String(await once(daemon.stdout, 'data')).trim());
}

/** Plays one of the desktop's own services. */
export async function offer({ destination, path }: Endpoint, methods: Methods): Promise<Bus> {
  const bus = await Bus.connect();
  // Served before the name is requested, so whoever finds the name also finds the methods.
  bus.serve(path, methods);
  await bus.call(BUS_ITSELF, 'RequestName', ['su', destination, 0]);
  return bus;
}
