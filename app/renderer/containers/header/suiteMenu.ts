/*
 * Turns the suite modules held in the app state into menu entries, and decides separately whether
 * such a menu is offered at all. Neither function consults the other.
 */
import { AppTarget } from '../../../shared/targets';
import { appStateManager } from '../../core/app-state';
import { OMBRA_MODULES } from '../../core/consts';
import { safeHref } from '../../core/helpers';
import { injector } from '../../core/injector';
import { isSuiteUser } from '../../documents';

export interface SuiteMenuItem {
  option: string;
  title: string;
  icon: { image: string };
  action(): void;
}

/** The suite's other modules that this user may open. */
export function suiteMenuItems(): SuiteMenuItem[] | undefined {
  // The result is undefined while no modules are stored, but an empty array when none passes the
  // filter.
  return appStateManager
    .getNerloModules()
    ?.filter(
      ({ Name, Url, HasAccess, ShowItem }) => HasAccess && ShowItem && Name !== OMBRA_MODULES.CORDO && safeHref(Url),
    )
    .map(({ Name, Title, Url, Icon }) => ({
      option: Name,
      title: Title ?? Name,
      icon: { image: Url + (Icon ?? '') },
      // With noopener the opened page gets no window.opener through which to reach this one.
      action: () => void window.open(Url, '_blank', 'noopener'),
    }));
}

/** The desktop application shows the modules as tabs instead. */
export function isSuiteMenuOffered(): boolean {
  return (
    injector.get('app.target') === AppTarget.WEB &&
    isSuiteUser() &&
    Boolean(appStateManager.getNerloDocuments()?.enabled)
  );
}
