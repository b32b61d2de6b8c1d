/*
 * Keeps the application menu as plain objects, changes single items by their id and installs the
 * result in the window again. `buildAndSet` must come first: it stores the window, builds the
 * items and starts the mediator. From then on update states arrive through the mediator, and each
 * change ends in `setApplicationMenu`, which also has the page draw its title bar anew.
 */
import type { AppWindow, MenuItem } from '../../../runtime/api';
import type { Logger } from '../../../shared/logging';
import { UpdaterEvent, UpdateServiceEvent, type UpdateState } from '../../shell/channels';
import { type HostServices, inject, injectable, lazyInject, TYPES } from '../../shell/container';
import { loggable } from '../../shell/logging/loggable';
import { changeMenuItem } from './changeMenuItem';
import { getEditMenu } from './editMenu';
import { getFileMenu } from './fileMenu';
import { getServiceMenu } from './serviceMenu';
import { getSupportMenu } from './supportMenu';
import { TopBarMenuItemId } from './TopBarMenuItemId';

const { checkUpdateMenuItem, downloadUpdateMenuItem, updateAndRestartMenuItem, enableDebugMenuItem } = TopBarMenuItemId;

/** The one update item of each state; none while a command is under way. */
const UPDATE_ITEMS: Record<UpdateState, TopBarMenuItemId | undefined> = {
  [UpdaterEvent.UpdateNotAvailable]: checkUpdateMenuItem,
  [UpdaterEvent.Error]: checkUpdateMenuItem,
  [UpdaterEvent.UpdateAvailable]: downloadUpdateMenuItem,
  [UpdaterEvent.UpdateDownloaded]: updateAndRestartMenuItem,
  [UpdateServiceEvent.CheckUpdate]: undefined,
  [UpdateServiceEvent.DownloadUpdate]: undefined,
  [UpdateServiceEvent.DoUpdate]: undefined,
};

/** The application menu, which the main window's title bar shows. It is built once, in the language of this run. */
@injectable()
export class TopBarMenu {
  /**
   * Resolved lazily because the mediator takes this menu in its constructor; two constructors that
   * need each other could not be satisfied.
   */
  @lazyInject(TYPES.TopBarMediator) private readonly mediator!: HostServices['TopBarMediator'];
  private window?: AppWindow;
  private menu: MenuItem[] = [];

  constructor(@inject(TYPES.Logger) private readonly logger: Logger) {}

  @loggable
  buildAndSet(window: AppWindow): void {
    this.window = window;
    this.menu = [getFileMenu(window), getEditMenu(), getServiceMenu(), getSupportMenu(window)];
    this.setApplicationMenu();
    window.on('menuWillShow', () => this.logger.info('🛎 Контекстное меню сейчас откроется'));
    // Comes last, when the items that the update states switch are in place.
    this.mediator.initialize();
  }

  @loggable
  setApplicationMenu(): void {
    // Before `buildAndSet` there is no window, and a change of state has nothing to install.
    if (!this.window) return;
    this.window.setMenu(this.menu);
    this.mediator.emitRenderTitleBar(this.window.contents);
  }

  @loggable({ withArguments: true })
  setUpdateMenuState(state: UpdateState): void {
    // Visits all three, so that the item of the former state is hidden too. After
    // `UpdateDownloaded` only the restart item is visible; for `CheckUpdate` the table gives
    // undefined, which equals no id, and all three are hidden.
    for (const id of [checkUpdateMenuItem, downloadUpdateMenuItem, updateAndRestartMenuItem]) {
      changeMenuItem(this.menu, id, { visible: id === UPDATE_ITEMS[state] });
    }
    // Once after the loop, so that the page is not told to redraw for each item.
    this.setApplicationMenu();
  }

  @loggable({ withArguments: true })
  setSupportMenuState(isDebugging: boolean): void {
    // Sets the mark only; it does not start or stop the debug mode.
    changeMenuItem(this.menu, enableDebugMenuItem, { checked: isDebugging });
    this.setApplicationMenu();
  }
}
