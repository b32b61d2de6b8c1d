import { INFO_TOOLTIP_POSITION, INFO_TOOLTIP_THEME, TooltipComponent, TooltipModel } from '../../components/tooltip';
import { localizationManager } from '../../core/i18n';

/** A line in the middle of the window that goes by itself. */
export function showNotice(textKey: string): void {
  const model = new TooltipModel({
    text: localizationManager.get(textKey),
    theme: INFO_TOOLTIP_THEME.BLACK,
    position: INFO_TOOLTIP_POSITION.CENTER,
    timeout: 2000,
  });
  new TooltipComponent({ model }).open();
}
