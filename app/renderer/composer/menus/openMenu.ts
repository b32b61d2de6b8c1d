import $ from 'jquery';
import { ContextMenuComponent, ContextMenuModel } from '../../components/context-menu';

type MenuSetup = Pick<ContextMenuModel, 'items'> &
  Partial<Pick<ContextMenuModel, 'width' | 'innerOffsets' | 'position' | 'isAtStart' | 'beforeClose'>>;

/** At the element that the event was bound to. */
export function openMenu(event: JQuery.TriggeredEvent, setup: MenuSetup): ContextMenuComponent {
  event.preventDefault();
  event.stopPropagation();
  const { currentTarget, clientX, clientY } = event;
  const model = new ContextMenuModel({ ...setup, $targetEl: $(currentTarget), cursorPosition: { clientX, clientY } });
  return new ContextMenuComponent({ model }).open();
}
