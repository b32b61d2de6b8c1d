import type Backbone from 'backbone';
import { CallControlWidgetView, CallHistoryView } from '../calls';
import type { ActiveConferenceStatus, CallHistoryChatModel } from '../records/calls';
import type { ChatModel } from '../records/chats';

export interface Shown {
  el: HTMLElement;
  render(): unknown;
  remove(): unknown;
}

export interface CallControl extends Shown {
  handleConferenceChange(conference: Backbone.Model | undefined, flags: ActiveConferenceStatus | undefined): unknown;
}

/** The places that the chats page keeps for other features. Where a part is absent, its place stays empty. */
interface ChatParts {
  CallControlWidgetView?: new (options: {
    el: HTMLElement;
    model: ChatModel;
    conference: Backbone.Model | undefined;
    activeConference: ActiveConferenceStatus;
  }) => CallControl;
  CallHistoryView?: new (options: {
    model: CallHistoryChatModel;
    selectedMessagesCollection: Backbone.Collection;
  }) => Shown;
}

export const chatParts: ChatParts = { CallControlWidgetView, CallHistoryView };
