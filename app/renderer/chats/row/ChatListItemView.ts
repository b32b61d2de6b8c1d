import type Backbone from 'backbone';
import { CONTEXT_MENU_WIDTH, ContextMenuComponent, ContextMenuModel } from '../../components/context-menu';
import { CheckboxComponent, CheckboxInputModel } from '../../components/controls/checkbox';
import { BaseView, fill, View } from '../../components/view';
import { chatAvatar, chatKindIcon, presenceOf } from '../../contacts';
import { APP_EVENTS, channel } from '../../core/bus';
import { TOOLTIP_DATA_ATTR } from '../../core/consts';
import { Event } from '../../core/mvc';
import { startOutgoingCall } from '../../records/calls';
import { ChatModel, type ChatRow, conferenceOf, isOpenRoom } from '../../records/chats';
import { createRefusal } from '../createRefusal';
import type { PageState } from '../pageState';
import { ChatListItemBodyView } from './ChatListItemBodyView';
import template from './ChatListItemView.hbs';
import { getContextMenuItems, type ShowPopup } from './chatMenu';
import { attachDrop } from './dropOnRow';
import rowHead from './rowHead.hbs';
import { rowTranslations } from './rowTranslations';
import './ChatListItemView.css';

const DROP_TARGET_CLASS = 'contacts-list__item-active-drop';

interface RowOptions {
  state: PageState;
  selectedChatsCollection: Backbone.Collection<ChatModel>;
  showPopup: ShowPopup;
}

/** One chat of the list. It only draws its record and holds no state, so a row built late looks like any other. */
@View({ tagName: 'li', className: 'contacts-list__item' })
export class ChatListItemView extends BaseView<ChatModel, RowOptions> {
  declare private body?: ChatListItemBodyView;

  initialize(): void {
    this.listenTo(this.model, 'change change:conference', this.render);
    this.listenTo(this.model.typingUsers, 'update change', this.render);
    this.listenTo(this.options.state, 'change:hasPanelSelected', this.toggleSelected);
  }

  render(): this {
    if (!this.body) this.el.innerHTML = template();
    this.body ??= new ChatListItemBodyView({ el: this.part('.js-last-message'), model: this.model });
    const row = ChatModel.prototype.toJSON.call(this.model);
    this.el.classList.toggle('contacts-list__item--active', Boolean(row.isActive));
    this.el.classList.toggle('pinned', Boolean(this.model.get('pinned')));
    this.el.ariaCurrent = row.isActive ? 'true' : null;
    this.part('.contact-details').classList.toggle('contact-private', row.privateChat);
    this.showAvatar();
    this.showHead(row);
    this.body.render(row);
    this.toggleSelected();
    return this;
  }

  @Event('click')
  openChatView(): void {
    const { isForwarding, isContactSharing, hasPanelSelected } = this.options.state.attributes;
    if (hasPanelSelected || (isForwarding && !this.model.canWrite())) return;
    if (isForwarding || isContactSharing || !this.model.get('isActive'))
      channel('chats-channel').trigger(APP_EVENTS.CHAT_SELECT_REQUEST, this.model);
  }

  @Event('keydown')
  handleKey(event: JQuery.TriggeredEvent): void {
    if (event.target !== this.el || (event.key !== 'Enter' && event.key !== ' ')) return;
    event.preventDefault();
    event.stopPropagation();
    if (this.checkbox) this.onCheckedItem(!this.model.get('selected'));
    else this.openChatView();
  }

  @Event('dragenter')
  showDropTarget(): void {
    this.el.classList.add(DROP_TARGET_CLASS);
  }

  @Event('dragleave')
  hideDropTarget({ originalEvent }: JQuery.DragLeaveEvent): void {
    if (!this.el.contains(originalEvent?.relatedTarget as Node | null)) this.el.classList.remove(DROP_TARGET_CLASS);
  }

  @Event('drop')
  handleDropFile({ originalEvent: drop }: JQuery.DropEvent): void {
    this.el.classList.remove(DROP_TARGET_CLASS);
    if (this.model.isReadOnlyChat()) {
      this.options.showPopup(createRefusal('chat-item-drop-file-error-message'));
      return;
    }
    const wasOpen = isOpenRoom(this.model.roomID);
    this.openChatView();
    // While chats are being chosen, a row does not open.
    if (drop && this.model.canWrite() && isOpenRoom(this.model.roomID)) attachDrop(drop, wasOpen);
  }

  @Event('click .js-start-audio-call')
  connectConferenceWithAudio(event: JQuery.TriggeredEvent): void {
    event.stopImmediatePropagation();
    startOutgoingCall(this.model);
  }

  @Event('contextmenu')
  showContextMenu(event: JQuery.TriggeredEvent): void {
    event.preventDefault();
    const { showPopup } = this.options;
    const model = new ContextMenuModel({
      items: getContextMenuItems(this.model, showPopup),
      $targetEl: this.$el,
      cursorPosition: { clientX: event.clientX, clientY: event.clientY },
      width: CONTEXT_MENU_WIDTH.MIDDLE,
    });
    showPopup(new ContextMenuComponent({ model }));
  }

  remove(options?: unknown): this {
    this.body?.remove();
    return super.remove(options);
  }

  /** Measured: the library's search of every icon's paths for handlers, of which none is left, cost a tenth of a scroll. */
  protected _removeElement(): void {
    this.el.remove();
  }

  private get checkbox(): CheckboxComponent | undefined {
    return this.getSubview<CheckboxComponent>('checkbox');
  }

  private part(selector: string): HTMLElement {
    return this.el.querySelector(selector) as HTMLElement;
  }

  private showAvatar(): void {
    const [presence, dot] = [presenceOf(this.model), this.part('.js-user-status')];
    fill(this.part('.js-picture'), chatAvatar(this.model));
    this.$('.js-contact-avatar').attr(TOOLTIP_DATA_ATTR, presence?.text ?? null);
    dot.hidden = !presence;
    dot.style.background = presence?.color ?? '';
  }

  private showHead(row: ChatRow): void {
    const { t } = rowTranslations();
    const head = rowHead({
      ...row,
      kindIcon: chatKindIcon(this.model),
      pinned: Boolean(this.model.get('pinned')),
      hasConference: Boolean(conferenceOf(this.model.roomID)),
      mutedLabel: t('mark-muted'),
      pinnedLabel: t('mark-pinned'),
    });
    fill(this.part('.contact-details__header'), head);
  }

  /** A checkbox exists only while several chats are being chosen. */
  private toggleSelected(): void {
    const isOn = Boolean(this.options.state.get('hasPanelSelected'));
    const holder = this.part('.js-contacts-checkbox');
    holder.hidden = !isOn;
    holder.classList.toggle('contacts-list__checkbox--empty', isOn && !this.model.canWrite());
    if (!isOn || !this.model.canWrite()) this.removeSubview('checkbox');
    else if (!this.checkbox) holder.append(this.renderItemCheckbox().el);
    this.checkbox?.setCheck(Boolean(this.model.get('selected')));
  }

  private renderItemCheckbox(): CheckboxComponent {
    const model = new CheckboxInputModel({ value: 'select-contact-item' });
    const checkbox = new CheckboxComponent({ model, isLikeRadio: true });
    this.setSubview('checkbox', checkbox);
    checkbox.on('checked', this.onCheckedItem, this);
    return checkbox.render();
  }

  private onCheckedItem(selected: boolean): void {
    this.model.set({ selected });
    if (selected) this.options.selectedChatsCollection.add(this.model);
    else this.options.selectedChatsCollection.remove(this.model);
  }
}
