/*
 * Shows a single tooltip at a given tool element and keeps hold of it until it is replaced or
 * removed. Both kinds of note differ only in the attributes they hand to show(). Hiding through
 * toggle() keeps the tooltip for later, while remove() gives it up.
 */
import $ from 'jquery';
import {
  INFO_TOOLTIP_POSITION,
  INFO_TOOLTIP_THEME,
  type TooltipAttributes,
  TooltipComponent,
  TooltipModel,
} from '../../components/tooltip';
import { localizationManager } from '../../core/i18n';

const SHOWN_MS = 30_000;
const ICON_SIZE = { width: 16, height: 16 };

/** The one note under the microphone tool: that it is off, or on for as long as the key is held. */
export class MicrophoneHint {
  private tooltip?: TooltipComponent;

  showOff(tool: HTMLElement): void {
    this.show(tool, {
      text: localizationManager.get('microphone-off'),
      icon: {
        iconType: 'micro-off-indicator',
        iconNamespace: 'conferenceToolsMini',
        iconModification: 'red',
        iconOptions: { color: 'var(--red-800)', size: ICON_SIZE },
      },
    });
  }

  showTemporarilyOn(tool: HTMLElement): void {
    this.show(tool, {
      text: localizationManager.get('temp-microphone-enabled'),
      icon: {
        iconType: 'micro-on-indicator',
        iconNamespace: 'conferenceToolsMini',
        iconOptions: { size: ICON_SIZE },
      },
      isPermanent: true,
    });
  }

  /** Out of the way of the tools' own tooltips. */
  toggle(isVisible: boolean): void {
    this.tooltip?.toggleTooltip(isVisible);
  }

  /**
   * Clearing the field makes a second remove(), or a later toggle(), do nothing.
   */
  remove(): void {
    this.tooltip?.remove();
    this.tooltip = undefined;
  }

  private show(tool: HTMLElement, attributes: Pick<TooltipAttributes, 'text' | 'icon' | 'isPermanent'>): void {
    // Must come first: the field holds one tooltip, and overwriting it would leave the old one
    // with nobody to remove it.
    this.remove();
    const model = new TooltipModel({
      theme: INFO_TOOLTIP_THEME.BASIC,
      position: INFO_TOOLTIP_POSITION.BOTTOM,
      timeout: SHOWN_MS,
      className: 'microphone-hint',
      $targetEl: $(tool),
      ...attributes,
    });
    this.tooltip = new TooltipComponent({ model }).open();
  }
}
