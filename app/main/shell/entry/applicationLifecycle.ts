import type { Application } from '../../../runtime/api';
import { container, TYPES } from '../container';
import { raiseMainWindow } from './entryChannels';
import { setQuitFlag } from './quitFlag';

export function followApplicationLifecycle(app: Application): void {
  const logger = container.get(TYPES.Logger);
  app.on('secondStart', raiseMainWindow);
  app.on('activate', raiseMainWindow);
  app.on('beforeQuit', () => {
    logger.debug('Before quit. IS_APP_NEED_CLOSE as true');
    setQuitFlag();
  });
  app.on('shutdown', () => {
    logger.debug('Started shutdown, adding exit flag');
    setQuitFlag();
  });
}
