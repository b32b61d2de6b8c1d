import type Backbone from 'backbone';
import { ConferenceFinishView } from '../../calls';
import { SearchButtonView } from '../../message-search';
import type { CallManagerFace, MemberChoice } from '../../records/calls';
import type { ChatModel } from '../../records/chats';

interface Part {
  el: Element;
  render(): unknown;
  remove(): unknown;
}

export interface MemberPicker extends Part {
  getChoice(): MemberChoice;
}

/** What other features put into the heading. Where a part is absent, the heading draws no control for it. */
export interface HeadingParts {
  SearchButtonView?: new (chat: { chatType?: number; _id?: string; roomID: string | null }) => Part;
  ConferenceFinishView?: new (call: {
    callManager: CallManagerFace;
    roomID: string | null;
    conference: Backbone.Model;
  }) => Part;
  /** Without it a group call rings everybody, as it does on an old server. */
  loadSelectCallMembersView?(): Promise<
    new (options: {
      model: ChatModel;
      handleBtnDisabled(isDisabled: boolean): void;
    }) => MemberPicker
  >;
}

export const headingParts: HeadingParts = { SearchButtonView, ConferenceFinishView };
