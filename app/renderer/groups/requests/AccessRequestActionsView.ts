/*
 * Builds and opens the context menu from which requests to join are answered, either for one
 * request or for all of them. Texts and option names are put together from the verdict, so each
 * verdict needs its own set of localization keys. A choice ends in one of the two callbacks of the
 * options, and nothing is sent to the server from here.
 */
import {
  CONTEXT_MENU_POSITION,
  CONTEXT_MENU_WIDTH,
  ContextMenuComponent,
  ContextMenuModel,
  pointerOf,
} from '../../components/context-menu';
import { BaseView } from '../../components/view';
import { localizationManager } from '../../core/i18n';
import type { Verdict } from './requestQuestion';

interface Options {
  event: JQuery.TriggeredEvent;
  $targetEl: JQuery;
  /** The panel's menu, not a row's. */
  isForAll?: boolean;
  selectMultiple(): void;
  answer(verdict: Verdict): void;
}

const icon = (sign: string) => ({ iconType: `${sign}-circle-filled`, iconNamespace: 'actions' });

/** Calls the panel that opened it. On the bus, a second room's open panel would act too. */
export class AccessRequestActionsView extends BaseView<undefined, Options> {
  render(): this {
    const { event, $targetEl, isForAll, selectMultiple, answer } = this.options;
    // For a row, `accept` gives the option `accept-request` and the singular of
    // `access-requests-accept`; for all it gives `accept-all-requests` and the text
    // `access-requests-accept-all`.
    const answerItem = (verdict: Verdict) => ({
      option: isForAll ? `${verdict}-all-requests` : `${verdict}-request`,
      title: isForAll
        ? localizationManager.get(`access-requests-${verdict}-all`)
        : localizationManager.getPluralisation(`access-requests-${verdict}`, 1),
      action: () => answer(verdict),
    });
    const items = [
      {
        option: 'select-multiple-requests',
        title: localizationManager.get('access-requests-multiple-select'),
        icon: icon('check'),
        action: selectMultiple,
      },
      { ...answerItem('accept'), icon: icon('plus') },
      { ...answerItem('reject'), icon: icon('minus'), isDanger: true },
    ];
    const model = new ContextMenuModel({
      items,
      $targetEl,
      ...pointerOf(event),
      position: CONTEXT_MENU_POSITION.BOTTOM,
      width: CONTEXT_MENU_WIDTH.MIDDLE,
    });
    // Registered as a subview, so that the menu goes along with this view.
    this.registerSubview('menu', new ContextMenuComponent({ model }).open());
    return this;
  }
}
