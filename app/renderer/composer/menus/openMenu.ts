import $ from 'jquery';
import { ContextMenuComponent, ContextMenuModel, pointerOf } from '../../components/context-menu';

type MenuSetup = Pick<ContextMenuModel, 'items'> &
  Partial<Pick<ContextMenuModel, 'width' | 'innerOffsets' | 'position' | 'isAtStart' | 'beforeClose'>>;

/** At the element that the event was bound to. */
export function openMenu(event: JQuery.TriggeredEvent, setup: MenuSetup): ContextMenuComponent {
  event.preventDefault();
  event.stopPropagation();
  const model = new ContextMenuModel({ ...setup, $targetEl: $(event.currentTarget), ...pointerOf(event) });
  return new ContextMenuComponent({ model }).open();
}
