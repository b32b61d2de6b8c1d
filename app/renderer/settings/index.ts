import { Theme } from '../../shared/records';
import { getHostBridge, hostIpcHelpers } from '../core/host';

/** Gives the page, and the title bar that takes its colours from it, the theme that the host keeps. */
export function applyTheme(): void {
  document.documentElement.dataset.theme = hostIpcHelpers.getValueFromStorage('APP_THEME') ?? Theme.Classic;
  getHostBridge()?.renderTopBar();
}
