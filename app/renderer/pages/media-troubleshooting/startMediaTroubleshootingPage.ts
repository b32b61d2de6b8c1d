/*
 * Fills the markup of the troubleshooting page without React: translated texts, closing and, on
 * the platforms that have such permissions, one row for each device. A row asks for its status by
 * a timer that ends with the window, so the page is to be started once.
 */
import type { MediaKind } from '../../../shared/records';
import { bridgeMember, translate } from '../common/bridge';
import { closeOnClickOrEscape, find } from '../common/dom';

const POLL_INTERVAL_MS = 10_000;
const PLATFORMS_WITH_PERMISSIONS = ['win32', 'darwin'];
const DEVICES: [kind: MediaKind, titleKey: string][] = [
  ['microphone', 'os-device-permissions-microphone-title'],
  ['camera', 'os-device-permissions-camera-title'],
  ['screen', 'os-device-permissions-screen-sharing-title'],
];

function addDeviceRow(list: HTMLElement, kind: MediaKind, titleKey: string): void {
  const row = list.appendChild(document.createElement('div'));
  row.appendChild(document.createElement('dt')).textContent = `${translate(titleKey)}:`;
  const value = row.appendChild(document.createElement('dd'));
  const refresh = () => {
    const status = bridgeMember('mediaAccess').getMediaAccessStatus(kind) ?? 'unknown';
    // The attribute holds the status shown last and is missing at first, so the first call does
    // write. Later calls touch the row only on a change, such as from 'denied' to 'granted'.
    if (status === value.dataset.status) return;
    value.dataset.status = status;
    value.textContent = translate(`os-device-permission-status-${status}`);
  };
  // Fills the row now, as the timer's first call comes 10 seconds later.
  refresh();
  setInterval(refresh, POLL_INTERVAL_MS);
}

export function startMediaTroubleshootingPage(): void {
  document.title = translate('media-troubleshooting-window-title');
  find('.small-window__title').textContent = translate('media-troubleshooting-title');
  find('.troubleshooting__warning').textContent = translate('media-troubleshooting-warning');
  const close = find('.small-window__close');
  close.title = translate('release-notes-window-close');
  closeOnClickOrEscape(close);

  // Elsewhere the list is left as the markup has it and nothing is polled. An unknown platform
  // counts as elsewhere.
  if (!PLATFORMS_WITH_PERMISSIONS.includes(bridgeMember('process').platform ?? '')) return;
  const list = find('.troubleshooting__devices');
  list.hidden = false;
  for (const [kind, titleKey] of DEVICES) addDeviceRow(list, kind, titleKey);
}
