/*
 * Builds the tray's menu, creates the icon once the window is ready, and keeps both up to date
 * afterwards. The list of items is the shared state: the change methods alter it and then pass it
 * to the tray through setContextMenu, which does nothing while there is no tray. buildAndSet has
 * to come first, since it fills the list and starts the mediator whose events change it.
 */
import type { AppWindow, DesktopRuntime, Image, MenuItem, Tray } from '../../../runtime/api';
import { IpcTrayMenuEvent } from '../../../shared/channels';
import type { Logger } from '../../../shared/logging';
import { sendToPage } from '../../shell/channels';
import { type HostServices, inject, injectable, lazyInject, TYPES } from '../../shell/container';
import type { I18nService } from '../../shell/i18n/I18nService';
import { loggable } from '../../shell/logging/loggable';
import type { ApplicationStateService } from '../../shell/state/ApplicationStateService';
import { putAway } from '../../shell/windows/putAway';
import { changeMenuItem } from '../menu/changeMenuItem';
import { TrayMenuItemId } from './TrayMenuItemId';

/** The tray icon and its menu. Both are kept true while there is no tray, so one that comes late starts right. */
@injectable()
export class TrayMenu {
  /**
   * Resolved late because the mediator takes this class in its constructor; two eager injections
   * would need each other first.
   */
  @lazyInject(TYPES.TrayMediator) private readonly mediator!: HostServices['TrayMediator'];
  @lazyInject(TYPES.AutoLaunchService) private readonly autoLaunch!: HostServices['AutoLaunchService'];
  private tray?: Tray;
  private icon?: Image;
  private menu: MenuItem[] = [];
  /**
   * The last state the page reported. A click on the menu item does not change it.
   */
  private isDoNotDisturb = false;

  constructor(
    @inject(TYPES.Logger) private readonly logger: Logger,
    @inject(TYPES.I18n) private readonly translations: I18nService,
    @inject(TYPES.ApplicationStateService) private readonly applicationState: ApplicationStateService,
    @inject(TYPES.IconStrategy) private readonly icons: HostServices['IconStrategy'],
    @inject(TYPES.Runtime) private readonly runtime: DesktopRuntime,
  ) {}

  /** Never fails. The desktop is asked only when the window has painted: nobody should wait for a tray. */
  @loggable
  async buildAndSet(window: AppWindow): Promise<void> {
    // The items must exist before the mediator listens, since its events change them by id.
    this.menu = this.buildMenu(window);
    this.mediator.initialize();
    await new Promise<void>((resolve) => window.once('readyToShow', resolve));
    try {
      // Events may change the items during this wait. They reach no tray then, but furnish hands
      // over the list as it stands afterwards.
      this.furnish(await this.runtime.createTray(this.icon ?? this.icons.getDefaultTrayIcon()), window);
    } catch (error) {
      // The application goes on without a tray, so a failure is only logged.
      this.logger.warn(error instanceof Error ? error.message : error);
    }
  }

  @loggable
  setContextMenu(): void {
    this.tray?.setMenu(this.menu);
  }

  @loggable({ withArguments: true })
  setDoNotDisturb(isOn: boolean): void {
    // A repeated report changes nothing, so the menu is not set again.
    if (this.isDoNotDisturb === isOn) return;
    this.isDoNotDisturb = isOn;
    changeMenuItem(this.menu, TrayMenuItemId.doNotDisturb, { checked: isOn });
    this.setContextMenu();
  }

  @loggable({ withArguments: true })
  changeDoNotDisturbItems(isOffered: boolean): void {
    changeMenuItem(this.menu, TrayMenuItemId.doNotDisturb, { visible: isOffered });
    this.setContextMenu();
  }

  @loggable({ withArguments: true })
  changeMinimizeMaximizeItems(isOutOfSight: boolean): void {
    // The two items are opposites: of collapse and show, one is visible at a time.
    changeMenuItem(this.menu, TrayMenuItemId.minimize, { visible: !isOutOfSight });
    changeMenuItem(this.menu, TrayMenuItemId.maximize, { visible: isOutOfSight });
    this.setContextMenu();
  }

  @loggable
  updateTrayIcon(icon: Image): void {
    // Stored before the check, so that an icon refused here for want of a tray is still used when
    // the tray is created.
    this.icon = icon;
    if (!this.tray) throw new Error('Failed while trying to set tray icon');
    this.tray.setIcon(icon);
  }

  private furnish(tray: Tray, window: AppWindow): void {
    this.tray = tray;
    if (this.runtime.app.platform === 'win32') {
      tray.on('click', () => {
        // A minimized window can still report isVisible as true, so both are needed: visible and
        // not minimized is put away, while visible and minimized is shown.
        const { isVisible, isMinimized } = window.state;
        if (isVisible && !isMinimized) putAway(window);
        else window.show();
      });
    }
    // The icon may have been replaced while the tray was being created with the earlier one.
    if (this.icon) tray.setIcon(this.icon);
    tray.setToolTip(this.translations.i18n.t('app_title'));
    this.setContextMenu();
  }

  private buildMenu(window: AppWindow): MenuItem[] {
    const { t } = this.translations.i18n;
    // Decides the first state: after a manual launch the window counts as in sight and collapse is
    // offered, otherwise show. Window events correct it later.
    const { wasManuallyLaunched } = this.autoLaunch;
    return [
      {
        id: TrayMenuItemId.minimize,
        label: t('tray-menu-collapse'),
        visible: wasManuallyLaunched,
        // A window that is minimized already is left as it is.
        click: () => window.state.isMinimized || putAway(window),
      },
      { id: TrayMenuItemId.maximize, label: t('show'), visible: !wasManuallyLaunched, click: () => window.show() },
      {
        id: TrayMenuItemId.doNotDisturb,
        label: t('tray-menu-do-not-disturb'),
        type: 'checkbox',
        checked: false,
        visible: this.applicationState.getIsUserLoggedIn(),
        // Only a wish: the mark moves when the page reports what the server has confirmed.
        click: () => sendToPage(window.contents, IpcTrayMenuEvent.toggleDoNotDisturb, !this.isDoNotDisturb),
      },
      { label: t('tray-menu-exit'), click: () => void this.applicationState.handleApplicationQuit() },
    ];
  }
}
