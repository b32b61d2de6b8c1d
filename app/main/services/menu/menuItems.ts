import type { AppWindow, MenuItem } from '../../../runtime/api';
import { container, TYPES } from '../../shell/container';

export const SEPARATOR: MenuItem = { type: 'separator' };

export function t(key: string): string {
  return container.get(TYPES.I18n).i18n.t(key);
}

/** The menu shows no message of its own: what fails is logged. */
export function command(labelKey: string, run: () => unknown, more?: MenuItem): MenuItem {
  const click = async () => {
    try {
      await run();
    } catch (error) {
      container.get(TYPES.Logger).error(`The menu command "${labelKey}" failed:`, error);
    }
  };
  return { label: t(labelKey), click, ...more };
}

/** Asks with the texts "TOPIC-title" and "TOPIC-message". Escape and closing the box mean no. */
export async function confirm(parent: AppWindow, topic: string, detail?: string): Promise<boolean> {
  const answer = await container.get(TYPES.Runtime).dialogs.message({
    parent,
    kind: 'question',
    title: t(`${topic}-title`),
    message: t(`${topic}-message`),
    detail,
    buttons: [t('Yes'), t('No')],
    cancelButton: 1,
  });
  return answer === 0;
}
