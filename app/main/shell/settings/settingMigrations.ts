import type { Settings } from '../../../shared/records';

interface Migration {
  version: string;
  migrate(settings: Partial<Settings>): void;
}

/** In the order of their versions. Each runs once, on a file that was last migrated by a lower one. */
export const settingMigrations: readonly Migration[] = [
  {
    version: '1.0.1',
    migrate(settings) {
      if (settings.APP_POSITION_X === null) settings.APP_POSITION_X = 0;
      if (settings.APP_POSITION_Y === null) settings.APP_POSITION_Y = 0;
    },
  },
];

export function isNewerVersion(version: string, than: string): boolean {
  const others = than.split('.');
  const differences = version.split('.').map((part, index) => Number(part) - Number(others[index] ?? 0));
  return (differences.find((difference) => difference !== 0) ?? 0) > 0;
}
