import type { CallDevice, DeviceUse } from '../../call-engine';
import { takeFocus } from '../../components/focus';
import { TOOLTIP_DATA_ATTR } from '../../core/consts';
import { localizationManager } from '../../core/i18n';

const ACTIONS: Record<CallDevice, { whenOn: string; whenOff: string }> = {
  camera: { whenOn: 'conference-tools-tooltip-disable-camera', whenOff: 'conference-tools-tooltip-enable-camera' },
  microphone: {
    whenOn: 'conference-tools-tooltip-disable-microphone',
    whenOff: 'conference-tools-tooltip-enable-microphone',
  },
  speaker: { whenOn: 'conference-tools-tooltip-mute', whenOff: 'conference-tools-tooltip-unmute' },
};

/** What a click on the tool will do. */
export function deviceToolText(tool: CallDevice, isOn: boolean): string {
  return localizationManager.get(isOn ? ACTIONS[tool].whenOn : ACTIONS[tool].whenOff);
}

/** Writes only a new text: the state of a call changes often, and mostly elsewhere. */
export function writeToolText(tool: Element | null | undefined, text: string): void {
  const label = tool?.querySelector('.conference-tools__tooltip');
  if (!label || label.textContent === text) return;
  label.textContent = text;
  label.closest('.conference-tools__link')?.setAttribute(TOOLTIP_DATA_ATTR, text);
}

/** The mark chooses which of the tool's pictures shows. */
export function markTool(tool: Element | null | undefined, mark: string, isOn: boolean): void {
  tool?.querySelector('.conference-tools__link')?.classList.toggle(`conference-tools__link--${mark}`, isOn);
}

/** One that is being opened has the look of an open one, not yet lit. Nothing may swallow the press that ends either. */
export function markDeviceTool(tool: Element | null | undefined, mark: string, use: DeviceUse): void {
  markTool(tool, mark, use !== 'off');
  markTool(tool, 'opening', use === 'opening');
  const button = tool?.querySelector('.conference-tools__link');
  button?.toggleAttribute('data-always-acts', use !== 'off' && mark !== 'speaker');
  if (use === 'opening') button?.setAttribute('aria-busy', 'true');
  else button?.removeAttribute('aria-busy');
}

/**
 * Draws a list of tools anew. The focus stays with its tool, not at its place: a new role brings and takes tools, and
 * the key that is pressed next could hang up. Without its tool it goes to the window of the call, where no key does harm.
 */
export function keepToolFocus(list: HTMLElement, redraw: () => void): void {
  const focused = list.contains(document.activeElement) && document.activeElement?.closest('.conference-tools__item');
  const kind = focused && [...focused.classList].find((name) => name.startsWith('conference-tools__item--'));
  redraw();
  if (!kind) return;
  const tool = list.querySelector<HTMLElement>(`.${kind} button`) ?? list.closest<HTMLElement>('[tabindex]');
  takeFocus(tool, { preventScroll: true });
}
