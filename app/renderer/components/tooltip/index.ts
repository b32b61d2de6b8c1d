export { hoverTooltips } from './hoverTooltips';
export { TooltipComponent } from './TooltipComponent';
export { INFO_TOOLTIP_POSITION, INFO_TOOLTIP_THEME, type TooltipAttributes, TooltipModel } from './TooltipModel';
