import { container, TYPES } from '../container';

/** For what has to be said where no window of ours can show. A checkout says it in its terminal. */
export async function tellPlainly(name: 'start-failed' | 'runs-elsewhere', detail: string): Promise<void> {
  try {
    const { app, dialogs } = container.get(TYPES.Runtime);
    const { t } = container.get(TYPES.I18n).i18n;
    if (app.isPackaged) await dialogs.tellPlainly(t('app-full-name'), `${t(name)}\n\n${detail}`);
  } catch (error) {
    // There may be no log yet, and the program is about to end.
    console.error(`Nobody could be told: ${error}`);
  }
}
