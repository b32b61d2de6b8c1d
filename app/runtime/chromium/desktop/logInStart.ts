import { existsSync, rmSync } from 'node:fs';
import { join } from 'node:path';
import type { Application } from '../../api';
import { writeWhole } from '../../common/writeWhole';

/** By the rules of desktop entries: quoting first, then the escapes of the file's own text values. */
function quoted(argument: string): string {
  const escaped = argument.replace(/["`$\\]/g, '\\$&').replaceAll('\\', '\\\\');
  return `"${escaped.replaceAll('%', '%%').replaceAll('\n', '\\n')}"`;
}

/** An entry in the user's autostart folder, which every Linux desktop reads. */
export function autostartEntry(
  app: () => Pick<Application, 'name' | 'folder' | 'platform'>,
): Application['logInStart'] {
  const path = () => join(app().folder('appData'), 'autostart', `${app().name}.desktop`);
  return {
    isEnabled: async () => existsSync(path()),
    async set(isOn, args = []) {
      if (!isOn) return rmSync(path(), { force: true });
      if (app().platform !== 'linux') throw new Error('Starting at log-in is offered on Linux only');
      const command = [process.execPath, ...process.argv.slice(1, 2), ...args].map(quoted).join(' ');
      writeWhole(path(), `[Desktop Entry]\nType=Application\nName=${app().name}\nExec=${command}\nTerminal=false\n`);
    },
  };
}
