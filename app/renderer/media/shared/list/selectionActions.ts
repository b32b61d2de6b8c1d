/*
 * Builds the menu entries for the messages chosen in a media list, as the chat and the kind of
 * media allow. Download acts at once on the selection and then ends the choosing itself. Forward
 * and delete pass a list of the messages on through the chats channel, with `onDone` as its
 * callback, so the choosing stays open until that is called.
 */
import type Backbone from 'backbone';
import type { ContextMenuItem } from '../../../components/context-menu';
import { APP_EVENTS, channel } from '../../../core/bus';
import { CHAT_MEDIA_TYPES } from '../../../core/consts';
import { downloadMessageFiles, lendAsCollection } from '../../../message-actions';
import type { MessageModel } from '../../../records/messages';
import type { MediaChat } from '../../MediaChat';
import { forwardMessages } from '../../messageRequests';
import { menuEntry } from './itemMenu';

export interface ChosenMessages {
  collection: Backbone.Collection<MessageModel>;
  callback?(): void;
}

type SelectionEvent = typeof APP_EVENTS.FORWARD_MESSAGES_SELECTION | typeof APP_EVENTS.DELETE_MESSAGES_SELECTION;

/** What can be done with the chosen items of this kind in this chat. `onDone` ends the choosing. */
export function selectionActions(
  selection: Backbone.Collection<MessageModel>,
  { chat, mediaType, onDone }: { chat: MediaChat; mediaType: number; onDone(): void },
): ContextMenuItem[] {
  // The spread makes a new array, so emptying the selection later does not shorten the list passed
  // on here.
  const raise = (event: SelectionEvent) =>
    lendAsCollection([...selection.models], (collection) =>
      channel('chats-channel').trigger(event, { collection, callback: onDone }),
    );

  const download = menuEntry('js-download-selection', 'download', 'download', () => {
    downloadMessageFiles(selection.models);
    onDone();
  });
  // The event is raised from a callback, and `raise` reads the selection anew at that moment.
  const forward = menuEntry('js-forward-selection', 'dialog-context-menu-forward', 'forward', () =>
    forwardMessages([...selection.models], chat, () => raise(APP_EVENTS.FORWARD_MESSAGES_SELECTION)),
  );
  const remove = {
    ...menuEntry('js-delete-selection', 'remove', 'delete', () => raise(APP_EVENTS.DELETE_MESSAGES_SELECTION)),
    isDanger: true,
  };

  // Links in an ordinary chat get forward and remove. A safe chat that is also read-only gets an
  // empty array.
  const canTakeOut = !chat.checkSafeChat() && mediaType !== CHAT_MEDIA_TYPES.NERLODOCUMENT;
  return [
    ...(canTakeOut && mediaType !== CHAT_MEDIA_TYPES.LINK ? [download] : []),
    ...(canTakeOut ? [forward] : []),
    ...(chat.isReadOnlyChat() ? [] : [remove]),
  ];
}
