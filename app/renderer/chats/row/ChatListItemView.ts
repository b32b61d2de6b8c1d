/*
 * Draws one chat as a list row and turns clicks, drops and the context menu into actions on it.
 * Changes of the model, of its typing users and of the shared `targetChoice` lead back to `render`
 * or to the checkbox alone. What a click does depends on `targetChoice`: it ticks the row, picks
 * it as a target, or opens the chat. The lower part is left to a body view, which gets the same
 * row data as the head.
 */
import { CONTEXT_MENU_WIDTH, ContextMenuComponent, ContextMenuModel, pointerOf } from '../../components/context-menu';
import { copiesOf, View } from '../../components/view';
import { ListedChatView } from '../../contacts';
import { attention } from '../../core/attention';
import { APP_EVENTS, channel } from '../../core/bus';
import { Event } from '../../core/mvc';
import { ChatModel, conferenceOf, targetChoice } from '../../records/chats';
import { workplaceOf } from '../../records/users';
import { showRefusal } from '../showRefusal';
import { ChatListItemBodyView } from './ChatListItemBodyView';
import template from './ChatListItemView.hbs';
import { getContextMenuItems, type ShowPopup } from './chatMenu';
import { attachDrop } from './dropOnRow';
import { rowTexts } from './rowTexts';
import './ChatListItemView.css';

const DROP_TARGET_CLASS = 'contacts-list__item-active-drop';

const copyParts = copiesOf(template);

interface RowOptions {
  showPopup: ShowPopup;
}

/** One chat of the list. */
@View({ tagName: 'li', className: 'contacts-list__item' })
export class ChatListItemView extends ListedChatView<ChatModel, RowOptions> {
  declare private body?: ChatListItemBodyView;

  initialize(): void {
    this.listenTo(this.model, 'change change:conference', this.render);
    this.listenTo(this.model.typingUsers, 'update change', this.render);
    // A tick touches only the checkbox. The beginning and end of a choice need a full render,
    // because the head shows the workplace only while a target is being chosen.
    this.listenTo(targetChoice.events, { change: this.toggleSelected, 'begin end': this.render });
  }

  render(): this {
    // The body is bound to an element of the template, so the copy has to be in place before the
    // body is made. Both happen at the first render only.
    if (!this.body) this.el.replaceChildren(copyParts());
    this.body ??= new ChatListItemBodyView({ el: this.part('.js-last-message'), model: this.model });
    // Calls the method of `ChatModel` itself, so an override in a subclass has no say in what the
    // row shows.
    const row = ChatModel.prototype.toJSON.call(this.model);
    const { t } = rowTexts();
    const isPinned = Boolean(this.model.get('pinned'));
    this.el.classList.toggle('pinned', isPinned);
    this.part('.contact-details').classList.toggle('contact-private', row.privateChat);
    this.showHead({
      title: row.title,
      place: targetChoice.isOn && workplaceOf(this.model.get('user') ?? {}),
      timestamp: row.lastMessageTimestamp,
      hasCall: Boolean(conferenceOf(this.model.roomID)),
      mutedLabel: Boolean(row.muted) && t('mark-muted'),
      pinnedLabel: isPinned && t('mark-pinned'),
    });
    this.body.render(row);
    this.toggleSelected();
    return this;
  }

  @Event('click')
  openChatView(): void {
    // Four cases in this order: an unfit row ignores the click; with the selection panel open the
    // row is ticked; during a choice without the panel the chat is requested even if it is already
    // active; otherwise only an inactive chat is requested.
    if (this.isUnfit) return;
    if (targetChoice.hasPanelSelected) this.toggleItem();
    else if (targetChoice.isOn || !this.model.get('isActive'))
      channel('chats-channel').trigger(APP_EVENTS.CHAT_SELECT_REQUEST, this.model);
  }

  @Event('dragenter')
  showDropTarget(): void {
    this.el.classList.add(DROP_TARGET_CLASS);
  }

  @Event('dragleave')
  hideDropTarget({ originalEvent }: JQuery.DragLeaveEvent): void {
    // The event also fires when the pointer moves onto a child of the row. The mark goes only if
    // the pointer has really left, including to nowhere, where `relatedTarget` is null.
    if (!this.el.contains(originalEvent?.relatedTarget as Node | null)) this.el.classList.remove(DROP_TARGET_CLASS);
  }

  @Event('drop')
  handleDropFile({ originalEvent: drop }: JQuery.DropEvent): void {
    this.el.classList.remove(DROP_TARGET_CLASS);
    // Refused before anything opens, so a drop on a read-only chat leaves the open chat as it is.
    if (this.model.isReadOnlyChat()) {
      showRefusal('chat-item-drop-file-error-message');
      return;
    }
    // The row would be ticked, and not open.
    if (targetChoice.hasPanelSelected) return;
    this.openChatView();
    // Checked after the request to open: if this chat is not the open one by now, the drop is not
    // attached, so it cannot land in another chat.
    if (drop && this.model.canWrite() && attention.isOpen(this.model.roomID)) attachDrop(drop);
  }

  @Event('contextmenu')
  showContextMenu(event: JQuery.TriggeredEvent): void {
    event.preventDefault();
    const { showPopup } = this.options;
    const model = new ContextMenuModel({
      items: getContextMenuItems(this.model),
      $targetEl: this.$el,
      ...pointerOf(event),
      width: CONTEXT_MENU_WIDTH.MIDDLE,
    });
    const menu = new ContextMenuComponent({ model });
    // The items were worked out once, when the menu opened, and deletion depends on the user's
    // role. A change of the role therefore closes the menu. The menu is the listener, so the
    // subscription is its own and not the row's.
    menu.listenTo(this.model, 'change:room.userStatus', () => menu.remove());
    showPopup(menu);
  }

  remove(options?: unknown): this {
    // The body is not registered as a subview here, so the row has to end it. Its `_removeElement`
    // does nothing, and the element goes with the row.
    this.body?.remove();
    return super.remove(options);
  }

  protected get isSelected(): boolean {
    return targetChoice.isTicked(this.model);
  }

  protected get checkboxValue(): string {
    return 'select-contact-item';
  }

  protected toggleItem(): void {
    targetChoice.toggle(this.model);
  }

  protected open(): void {
    this.openChatView();
  }

  /** It cannot receive what the user is choosing a chat for. */
  private get isUnfit(): boolean {
    return targetChoice.isOn && !this.model.canWrite();
  }

  /**
   * Called on each tick and at the end of `render`, so the checkbox follows both the choice and
   * the chat's own right to be written to.
   */
  private toggleSelected(): void {
    const { isUnfit } = this;
    this.showCheckbox(targetChoice.hasPanelSelected, !isUnfit);
    this.part('.js-contacts-checkbox').classList.toggle('contacts-list__checkbox--empty', isUnfit);
  }
}
