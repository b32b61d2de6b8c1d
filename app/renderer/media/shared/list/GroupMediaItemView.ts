/*
 * Adds two things to a media message shown in a panel's list: a context menu, and choosing by
 * click while the panel is in its selection mode. The mode is not stored here but read from a
 * class on an ancestor at each click.
 */
import {
  CONTEXT_MENU_POSITION,
  CONTEXT_MENU_WIDTH,
  ContextMenuComponent,
  ContextMenuModel,
  pointerOf,
} from '../../../components/context-menu';
import { View } from '../../../components/view';
import { Event } from '../../../core/mvc';
import { openNerloDocument } from '../../../documents';
import { MediaMessageView } from '../../items/MediaMessageView';
import type { MediaChat } from '../../MediaChat';
import { getContextMenuItems } from './itemMenu';

/** An item of a list of a chat's media, with its menu. */
@View({ tagName: 'li' })
export class GroupMediaItemView extends MediaMessageView {
  initialize(): void {
    super.initialize();
    // Before the item's links hear it: while choosing, a click anywhere on the item chooses.
    this.el.addEventListener('click', (event) => this.chooseByClick(event), { capture: true });
  }

  @Event('contextmenu')
  showContextMenu(event: JQuery.TriggeredEvent): void {
    event.preventDefault();
    const chat = this.options.chatModel as MediaChat;
    const items = getContextMenuItems(this.model, chat);
    if (items.length === 0) return;
    // Document entries are told by their option names, and one of them is enough for the wider
    // menu.
    const hasDocumentEntries = items.some(({ option }) => String(option).includes('document'));
    const model = new ContextMenuModel({
      items,
      $targetEl: this.$el,
      ...pointerOf(event),
      position: CONTEXT_MENU_POSITION.BOTTOM,
      width: hasDocumentEntries ? CONTEXT_MENU_WIDTH.MIDDLE : CONTEXT_MENU_WIDTH.SMALL,
    });
    const menu = new ContextMenuComponent({ model });
    // The entries were worked out under the old setting, so a change of it closes the menu. The
    // menu does the listening itself, which ends the listening when it is removed.
    menu.listenTo(chat, 'change:room.safeChat', () => menu.remove());
    this.setSubview('menu', menu.open());
  }

  @Event('click .js-open-nerloDocument')
  handleOpenNerloDocument(): void {
    void openNerloDocument(this.model.get('nerloDocument') ?? {});
  }

  private chooseByClick(event: MouseEvent): void {
    const selection = this.options.selectedCollection;
    const isOnBox = (event.target as Element).closest('.js-media-checkbox-wrapper');
    // GroupMediaPanelView puts this class on its container for as long as the user is choosing; a
    // click on the checkbox is left to the checkbox's own handling.
    if (!selection || isOnBox || !this.el.closest('.info-panel-media--select')) return;
    event.preventDefault();
    // Stopped in the capture phase, the click does not get down to the links inside the item.
    event.stopPropagation();
    if (selection.has(this.model)) selection.remove(this.model);
    else selection.add(this.model);
  }
}
