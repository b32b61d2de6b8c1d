/*
 * Builds the context menu of a media item: first the full list of entries in the order they
 * appear, then a table of which options hold for this message and chat, by which the list is
 * filtered. The rules are read anew at each call, so an opened menu reflects the moment of
 * opening.
 */
import type { ContextMenuItem } from '../../../components/context-menu';
import { APP_EVENTS, eventBus } from '../../../core/bus';
import { checkAvailabilityItemInContextMenu } from '../../../core/helpers';
import { localizationManager } from '../../../core/i18n';
import { convertMenuItem, documentMenuRules, managementMenuItem } from '../../../documents';
import { downloadMessageFile, startDeleteMessage } from '../../../message-actions';
import type { ChatModel } from '../../../records/chats';
import { MESSAGE_TYPE, type MessageModel } from '../../../records/messages';
import type { MediaChat } from '../../MediaChat';
import { forward, replyTo } from '../../messageRequests';

export function menuEntry(option: string, titleKey: string, iconType: string, action: () => unknown): ContextMenuItem {
  return { option, title: localizationManager.get(titleKey), icon: { iconType, iconNamespace: 'dropMenu' }, action };
}

/** What can be done with an item of a list at this moment. */
export function getContextMenuItems(model: MessageModel, chatModel: MediaChat): ContextMenuItem[] {
  // The request helpers take an object shaped like a view, with the model and the chat in its
  // options.
  const holder = { model, options: { chatModel } };
  const chat = chatModel as ChatModel;
  const items = [
    convertMenuItem(model, chat),
    menuEntry('go-to-message', 'dialog-context-menu-go-to-message', 'go-to-message', () =>
      eventBus.trigger(APP_EVENTS.GO_TO_MESSAGE, model),
    ),
    menuEntry('reply', 'dialog-context-menu-reply', 'reply', () => replyTo(holder)),
    menuEntry('forward', 'dialog-context-menu-forward', 'forward', () => forward(holder)),
    menuEntry('download', 'download', 'download', () => downloadMessageFile(model)),
    menuEntry('delete', 'delete', 'delete', () => startDeleteMessage(model)),
    managementMenuItem(model),
  ];

  const type = model.get('type');
  const isValid = !model.toJSON().isMessageNotValid;
  const canWrite = !chatModel.isReadOnlyChat();
  const canTakeOut = isValid && type !== MESSAGE_TYPE.NERLODOCUMENT && !chatModel.checkSafeChat();
  // The option names here must match those of the entries, as an option without a rule yields
  // undefined. In a read-only chat a valid photo loses reply and delete but keeps forward and
  // download, unless the chat is a safe one. Delete does not ask for validity, so an invalid
  // message can still be deleted where writing is allowed.
  const available: Record<string, boolean> = {
    ...(isValid && documentMenuRules(model, chat)),
    'go-to-message': isValid,
    reply: isValid && canWrite,
    forward: canTakeOut,
    download: canTakeOut && type !== MESSAGE_TYPE.TEXT,
    delete: canWrite,
  };
  // The fallback gives callers an array in any case; showContextMenu reads its length and opens
  // nothing when it is 0.
  return checkAvailabilityItemInContextMenu<ContextMenuItem>(items, (option) => available[option]) || [];
}
