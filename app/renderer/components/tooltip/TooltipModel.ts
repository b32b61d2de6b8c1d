import type { IconRecord } from '../../../ui/icon';
import { Model } from '../../core/mvc';
import { ControlModel } from '../view';

export const INFO_TOOLTIP_THEME = { GRAY: 'gray', BASIC: 'basic', BLACK: 'black' } as const;

export const INFO_TOOLTIP_POSITION = {
  TOP: 'top',
  BOTTOM: 'bottom',
  LEFT: 'left',
  RIGHT: 'right',
  CENTER: 'center',
} as const;

export type TooltipPosition = (typeof INFO_TOOLTIP_POSITION)[keyof typeof INFO_TOOLTIP_POSITION];

export interface TooltipAttributes {
  text: string;
  /** Without a target the tooltip stands in the middle of the window. */
  $targetEl?: JQuery;
  icon?: IconRecord;
  className?: string;
  theme?: (typeof INFO_TOOLTIP_THEME)[keyof typeof INFO_TOOLTIP_THEME];
  position?: TooltipPosition;
  /** Milliseconds until it goes. */
  timeout?: number;
  isPermanent?: boolean;
  /** Fixed coordinates, used instead of the computed ones unless zero. */
  offsetTop?: number;
  offsetLeft?: number;
}

@Model({
  defaults: { theme: INFO_TOOLTIP_THEME.GRAY, position: INFO_TOOLTIP_POSITION.TOP, timeout: 3000, isPermanent: false },
})
export class TooltipModel extends ControlModel<TooltipAttributes> {}
