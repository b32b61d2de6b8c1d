import { TOOLTIP_DATA_ATTR } from '../../core/consts';
import { localizationManager } from '../../core/i18n';

export type DeviceTool = 'camera' | 'microphone' | 'speaker';

const ACTIONS: Record<DeviceTool, { whenOn: string; whenOff: string }> = {
  camera: { whenOn: 'conference-tools-tooltip-disable-camera', whenOff: 'conference-tools-tooltip-enable-camera' },
  microphone: {
    whenOn: 'conference-tools-tooltip-disable-microphone',
    whenOff: 'conference-tools-tooltip-enable-microphone',
  },
  speaker: { whenOn: 'conference-tools-tooltip-mute', whenOff: 'conference-tools-tooltip-unmute' },
};

/** What a click on the tool will do. */
export function deviceToolText(tool: DeviceTool, isOn: boolean): string {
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
