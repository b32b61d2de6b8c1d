import { installCaretHelpers, keepKeyboard } from '../components/focus';
import { dialogHost } from '../components/popup';
import { templateHelpers } from '../components/template-helpers';
import { hoverTooltips } from '../components/tooltip';
import { followMotionWish, keepDoubleClicksTogether } from '../components/view';
import { installFramework } from '../core/mvc';

/** What every view counts on. Needs the services; runs before the first template does. Returns the undo. */
export function prepareViews(): () => void {
  installFramework();
  installCaretHelpers();
  templateHelpers.attach();
  hoverTooltips.enable();
  // Before the keyboard: a press that is not felt leads nowhere.
  const undos = [keepDoubleClicksTogether(), dialogHost.start(), keepKeyboard(), followMotionWish()];
  return () => {
    hoverTooltips.disable();
    for (const undo of undos) undo();
  };
}
