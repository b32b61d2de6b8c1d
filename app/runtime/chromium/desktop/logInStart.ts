import { existsSync, rmSync } from 'node:fs';
import { join } from 'node:path';
import type { Application } from '../../api';
import { writeWhole } from '../../common/writeWhole';

function asText(value: string): string {
  return value.replaceAll('\\', '\\\\').replaceAll('\n', '\\n');
}

/** By the rules of desktop entries: quoting first, then the escapes of the file's own text values. */
function quoted(argument: string): string {
  return asText(`"${argument.replace(/["`$\\]/g, '\\$&').replaceAll('%', '%%')}"`);
}

/** An entry in the user's autostart folder, which every Linux desktop reads. */
export function autostartEntry(
  app: () => Pick<Application, 'name' | 'folder' | 'platform' | 'launcher'>,
): Application['logInStart'] {
  const path = () => join(app().folder('appData'), 'autostart', `${app().name}.desktop`);
  return {
    isEnabled: async () => existsSync(path()),
    async set(isOn, args = []) {
      if (!isOn) return rmSync(path(), { force: true });
      const { name, platform, launcher } = app();
      if (platform !== 'linux' || !launcher) throw new Error('Only an application installed on Linux starts at log-in');
      const command = [launcher, ...args].map(quoted).join(' ');
      // Removing the package leaves the entry behind; by `TryExec` the desktop then passes it over.
      const lines = [`Name=${name}`, `Exec=${command}`, `TryExec=${asText(launcher)}`, 'Terminal=false'];
      writeWhole(path(), `[Desktop Entry]\nType=Application\n${lines.join('\n')}\n`);
    },
  };
}
