/*
 * Copies a text and tells the outcome in a tooltip, below the given element if there is one. The
 * result lets a caller act on success, such as closing its dialog.
 */
import $ from 'jquery';
import { INFO_TOOLTIP_POSITION, TooltipComponent, TooltipModel } from '../../components/tooltip';
import { copyToClipBoard } from '../../core/helpers';
import { localizationManager } from '../../core/i18n';

function tell(key: string, below?: Element): void {
  const model = new TooltipModel({
    text: localizationManager.get(key),
    className: 'group-select-list__tooltip',
    $targetEl: below && $(below as HTMLElement),
    position: INFO_TOOLTIP_POSITION.BOTTOM,
  });
  new TooltipComponent({ model }).open();
}

/** Whether the clipboard took it. A refusal is always told; a success only with `doneKey`. */
export function copyText(text: string | number, below?: Element, doneKey?: string): boolean {
  // A refusal arrives as an exception and stops here, so callers need only look at the returned
  // value.
  try {
    copyToClipBoard(text);
  } catch {
    tell('message-tools-not-copied', below);
    return false;
  }
  if (doneKey) tell(doneKey, below);
  return true;
}
