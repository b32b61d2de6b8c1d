/*
 * Draws one chat message as a list item and turns clicks, keys and record changes into actions or
 * a new drawing. `initialize` builds the helpers and subscribes; from then on `handleChange` picks
 * between `renderFooter` and a whole `render`, which prepares the data and passes it to `draw`.
 * Selection takes another path: `selectMessage` alters the shared collection, whose followers then
 * call `onHasSelectedMessage`. `remove` has to run when the row goes, since the selection and the
 * size observer would otherwise go on serving it.
 */
import { takeFocus } from '../../components/focus';
import { BaseView, fill, View } from '../../components/view';
import { APP_EVENTS, channel, eventBus } from '../../core/bus';
import { MAX_SELECTED_MESSAGES, MIN_SERVER_VERSION } from '../../core/consts';
import { compareAvailabilityFeatures } from '../../core/helpers';
import { log } from '../../core/logging';
import { Event } from '../../core/mvc';
import { MESSAGE_TYPE, type MessageModel } from '../../records/messages';
import { handleMessageClick } from '../actions/handleMessageClick';
import { MessageActions } from '../actions/MessageActions';
import { mendBrokenPictures } from '../bodies/brokenPictures';
import { MessageFooter } from '../footer/MessageFooter';
import { openMessageMenu } from '../menu/openMessageMenu';
import { BubbleContent } from './BubbleContent';
import { bubbleClass, markLayout } from './bubbleClass';
import { followBubbleHeight } from './bubbleRadius';
import { followSelection } from './followSelection';
import { preparePreview } from './formattedTexts';
import messageItemTemplate from './messageItem.hbs';
import { type BubbleData, prepareData } from './prepareData';
import type { RowOptions } from './RowOptions';
import './bubble.css';

/** All that shows of these is in the footer. Read marks come for whole pages at once, and must not cost a drawing each. */
const FOOTER_FIELDS = new Set(['seenByCount', 'isSending', 'pinnedForAll', 'pinnedForSelf', 'selected']);

/**
 * One message in the open chat. It follows its own record and nothing else, keeps no timer, and keeps no state that
 * the record lacks: the dialog may drop it and build another at any time.
 */
@View({ tagName: 'li', className: 'message' })
export class MessageView extends BaseView<MessageModel, RowOptions> {
  declare actions: MessageActions;
  declare private content: BubbleContent;
  declare private footer: MessageFooter;
  declare private menu?: { remove(): unknown };
  declare private stopMeasuring?: () => void;
  declare private stopFollowingSelection: () => void;

  initialize(): void {
    const { model, chatModel, collection, selectedMessagesCollection } = this.options as RowOptions;
    const row = { model, chatModel, collection, selectedMessagesCollection };
    this.actions = new MessageActions(row, this);
    this.content = new BubbleContent(row);
    this.footer = new MessageFooter(this, this.actions);
    mendBrokenPictures(this.el);
    this.stopFollowingSelection = followSelection(selectedMessagesCollection, this);
    this.listenTo(model, { change: this.handleChange, 'change:reactions': this.renderFooter, destroy: this.remove });
    // Whether a call is running is read while drawing and is not part of the record, so no model
    // change would refresh the card.
    if (model.get('type') === MESSAGE_TYPE.CONTACT) this.listenTo(channel('call-radio'), 'change', this.render);
  }

  render(): this {
    const { model } = this;
    const { chatModel } = this.options;
    try {
      // Must precede `prepareData`: metadata that arrives at once is set silently and goes into
      // this drawing, while a later answer raises `change` and brings a drawing of its own.
      if (model.get('type') === MESSAGE_TYPE.TEXT) preparePreview(model);
      this.draw(prepareData(model, chatModel));
    } catch (error) {
      log.error('A message could not be drawn', error);
      // The reduced data stands in for the record's JSON, so `isShowable` is false and the class
      // is `message--not-valid`. An error thrown here is no longer caught.
      this.draw(prepareData(model, chatModel, { isMessageNotValid: true }));
    }
    if (model.has('metadata')) channel('chats-channel').trigger(APP_EVENTS.MESSAGE_LOADED_PREVIEW, model.id);
    return this;
  }

  @Event('click')
  handleMessageClick(event: JQuery.TriggeredEvent): void {
    handleMessageClick(event, this.actions);
  }

  @Event('contextmenu')
  showContextMenu(event: JQuery.TriggeredEvent): void {
    event.preventDefault();
    // Checked after `preventDefault`, so during a selection neither the browser's menu nor this
    // one opens.
    if (this.options.selectedMessagesCollection.length > 0) return;
    this.menu = openMessageMenu(this.actions, this.$('.message__babble'), event);
  }

  /** The space bar selects the focused bubble, Enter follows its quote; the menu key needs no help. */
  @Event('keydown')
  handleKey(event: JQuery.TriggeredEvent): void {
    const target: HTMLElement = event.target;
    // Any other target gives false, which equals no key, so keys pressed in a nested control pass
    // untouched.
    const keyOfTarget = target.matches('.js-message-replied') ? 'Enter' : target.matches('.message__babble') && ' ';
    if (event.key !== keyOfTarget) return;
    event.preventDefault();
    event.stopPropagation();
    (event.key === 'Enter' ? target : this.el).click();
  }

  @Event('mousedown .message-location')
  focusWithoutSelecting(event: JQuery.TriggeredEvent): void {
    // Cancelling mousedown prevents the text selection but also the browser's own focusing, so
    // focus is given by hand.
    event.preventDefault();
    takeFocus(event.currentTarget);
  }

  selectMessage(): void {
    const { model } = this;
    const selection = this.options.selectedMessagesCollection;
    const selected = this.findInSelection();
    // The limit bars only adding; a selected message can still be dropped from a full selection.
    if (!selected && selection.length >= MAX_SELECTED_MESSAGES) return;
    // Membership decides, not the old flag. Silent, because the collection's own event updates the
    // rows.
    model.set({ selected: !selected }, { silent: true });
    if (selected) {
      selection.remove(selected);
    } else {
      selection.add(model);
      eventBus.trigger(APP_EVENTS.MESSAGE_SELECTED, model);
    }
  }

  onHasSelectedMessage(): void {
    const isSelecting = this.options.selectedMessagesCollection.length > 0;
    this.el.classList.toggle('message__width-full', isSelecting);
    this.el.classList.toggle('message--active', isSelecting && Boolean(this.findInSelection()));
  }

  leave(): void {
    this.menu?.remove();
    this.footer.remove();
  }

  remove(): this {
    this.menu?.remove();
    this.content.clear();
    // A row dropped before its first drawing has nothing to stop here. Neither this nor the
    // selection is a `listenTo` subscription, so `super.remove` would not end them.
    this.stopMeasuring?.();
    this.stopFollowingSelection();
    return super.remove();
  }

  /** By id: a selection that has outlived its history holds copies. */
  private findInSelection(): MessageModel | undefined {
    const selection = this.options.selectedMessagesCollection;
    return selection.get(this.model) ?? selection.get(String(this.model.id));
  }

  private handleChange(): void {
    // `changed` holds the fields of the latest change: `isSending` with `seenByCount` redraws the
    // footer alone, while `isSending` with `metadata` redraws the whole bubble.
    if (Object.keys(this.model.changed).every((field) => FOOTER_FIELDS.has(field))) this.renderFooter();
    else this.render();
  }

  /** Only what differs from the last drawing: a clip plays on, marked text stays marked. */
  private draw(data: BubbleData): void {
    const { el, model } = this;
    // Read before `fill`, which may take the focused element out of the page; the last step then
    // moves focus to the bubble.
    const hadFocus = el.contains(document.activeElement);
    el.id = String(model.id);
    fill(el, messageItemTemplate({ ...data, bubbleClass: bubbleClass(model, data) }));
    el.classList.toggle('message--incoming', data.isIncoming);
    el.classList.toggle('message--outgoing', !data.isIncoming);
    el.classList.toggle('message--forward-from-chat', data.canGoToChat);
    this.content.draw(el, data);
    this.footer.fitTo(data);
    this.renderFooter();
    this.onHasSelectedMessage();

    const bubble = el.querySelector<HTMLElement>('.message__babble');
    if (bubble && data.type !== MESSAGE_TYPE.TEXT) markLayout(bubble);
    // Assigned by the first drawing only; later ones keep that observation.
    this.stopMeasuring ??= followBubbleHeight(bubble);
    if (hadFocus && !el.contains(document.activeElement)) takeFocus(bubble, { preventScroll: true });
  }

  private renderFooter(): void {
    this.footer.render();
    const isPinned = Boolean(this.model.get('pinnedForAll') || this.model.get('pinnedForSelf'));
    // A new row has no mark yet, so its first pass goes on even when unpinned and writes 'false'.
    // Once the mark reads 'true', further footer drawings stop here and the event is not sent
    // again.
    if (this.el.dataset.pinned === String(isPinned)) return;
    if (!compareAvailabilityFeatures(MIN_SERVER_VERSION.PIN_MESSAGE)) return;
    this.el.dataset.pinned = String(isPinned);
    // By then the dialog has put the row into the page.
    if (isPinned) queueMicrotask(() => eventBus.trigger(APP_EVENTS.MESSAGE_PIN_OBSERVE, this.model.id));
  }
}
