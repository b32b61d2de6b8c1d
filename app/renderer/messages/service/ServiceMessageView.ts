/*
 * Draws a service message and handles the clicks on it. `render` derives the icon, the state class
 * and the pinned target from the model and fills the row anew, also whenever `serviceMessage`
 * changes. The click handlers go back to the model for their target. Following the bubble's height
 * is a separate subscription, which has to be stopped before each redraw and on removal.
 */
import { BaseView, fill, View } from '../../components/view';
import { tell } from '../../core/alerts';
import { Event } from '../../core/mvc';
import { goToMessageInChat, openChatOfRoom } from '../../message-actions';
import type { ChatModel } from '../../records/chats';
import {
  SERVICE_MESSAGE_ACTION_TYPE as ACTION,
  MESSAGE_DIRECTION,
  type ServiceMessage,
  type ServiceMessageData,
  type ServiceMessageModel,
} from '../../records/messages';
import { followBubbleHeight } from '../bubble/bubbleRadius';
import template from './serviceRow.hbs';
import './service.css';

/**
 * Calls that may be marked as missed. `CALLS` adds those that share the call icon but never get
 * that mark.
 */
const MISSABLE_CALLS: unknown[] = [ACTION.GROUP_CALLS, ACTION.PRIVATE_CALLS, ACTION.CAll_END];
const CALLS = [...MISSABLE_CALLS, ACTION.CAll_START, ACTION.VESKO_LIMIT_PARTICIPANT];
const CALL_ICON = { iconType: 'audio-call', iconNamespace: 'callsHistoryTypes', iconModification: 'gray' };
const TIME_ICON = { iconType: 'time', iconNamespace: 'chatDetails' };

/**
 * A single pin carries its message under `_id`, a list of pins uses `id`. From a deleted "gone"
 * followed by "second" the result is "second"; if all are deleted there is no target.
 */
function findTarget({ actionType, messages, message }: ServiceMessage = {}): string | undefined {
  if (actionType === ACTION.PINNED_MESSAGE) return message?.isDeleted ? undefined : message?._id;
  if (actionType !== ACTION.PINNED_MESSAGES || !Array.isArray(messages)) return undefined;
  return messages.find((pinned) => pinned && !pinned.deleted)?.id;
}

/**
 * The order decides, as a row gets one state at most: an invalid message is shown as such even if
 * it is also a missed call. `missedCall` counts only for the actions in `MISSABLE_CALLS`.
 */
function stateClass({ isMessageNotValid, isMessageNotSupported, actionType, missedCall }: ServiceMessageData): string {
  if (isMessageNotValid) return 'message--not-valid';
  if (isMessageNotSupported) return 'message--not-supported';
  if (actionType === ACTION.CAll_START) return 'message--service-action';
  return missedCall && MISSABLE_CALLS.includes(actionType) ? 'message--service-missing' : '';
}

/** Something that happened to the chat, as a quiet line; a notice about a request to join, as a bubble of the system's. */
@View({ className: 'dialog-message' })
export class ServiceMessageView extends BaseView<ServiceMessageModel, { chatModel?: ChatModel }> {
  /**
   * `declare` gives the property a type and nothing more. An ordinary field could be reset after
   * the Backbone constructor had already run `initialize`.
   */
  declare private stopMeasuring?: () => void;

  initialize(): void {
    this.listenTo(this.model, { 'change:serviceMessage': this.render, remove: this.remove });
  }

  render(): this {
    const { el, model } = this;
    const { _id, direction, user, serviceMessage } = model.attributes;
    const data = model.toJSON();
    const isLimit = data.actionType === ACTION.LIMIT_ON_DURATION_CALL;
    // Has to come before the content is replaced, or the old subscription would go on following a
    // bubble that has left the row.
    this.stopMeasuring?.();

    el.classList.add(`dialog-message--${direction === MESSAGE_DIRECTION.OUTGOING ? 'outgoing' : 'incoming'}`);
    el.classList.toggle('dialog-message--service', !data.isFromSystem);
    if (user?._id) el.dataset.userId = user._id;
    // The duration limit gets the clock and the actions in `CALLS` get the call icon. For the rest
    // `icon` is false.
    const markup = template({
      ...data,
      id: _id,
      isLimit,
      icon: isLimit ? TIME_ICON : CALLS.includes(data.actionType) && CALL_ICON,
      stateClass: stateClass(data),
      targetMessageId: findTarget(serviceMessage),
    });
    fill(el, markup);
    // The bubble exists only once the markup is in place, so the measuring starts after the
    // filling.
    this.stopMeasuring = followBubbleHeight(el.querySelector('.message__babble'));
    return this;
  }

  @Event('click .js-go-to-message')
  @Event('keydown .js-go-to-message')
  goToPinnedMessage({ key = 'Enter' }: JQuery.TriggeredEvent): void {
    const targetMessageId = findTarget(this.model.get('serviceMessage'));
    // A click has no `key`, so the default lets it through as if Enter had been pressed. Other
    // keys do nothing, nor does a notice whose pinned messages are all deleted.
    if (targetMessageId && key === 'Enter') goToMessageInChat(targetMessageId);
  }

  @Event('click .js-go-to-chat')
  goToChat(): void {
    openChatOfRoom(this.model.get('serviceMessage')?.chatId ?? '', {
      onMissing: () => tell('access-to-the-chat'),
      onError: () => tell('API-error', 'try-later'),
    });
  }

  @Event('contextmenu')
  suppressMenu(event: JQuery.TriggeredEvent): void {
    event.preventDefault();
  }

  remove(): this {
    // Backbone's own `remove` knows nothing of this subscription, so it is ended here first.
    this.stopMeasuring?.();
    return super.remove();
  }
}
