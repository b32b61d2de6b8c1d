import type Backbone from 'backbone';
import { ConferenceFinishView } from '../../calls';
import { SearchButtonView } from '../../message-search';
import type { CallManagerFace } from '../../records/calls';

interface Part {
  el: Element;
  render(): unknown;
  remove(): unknown;
}

/** What other features put into the heading. Where a part is absent, the heading draws no control for it. */
export interface HeadingParts {
  SearchButtonView?: new (chat: { chatType?: number; _id?: string; roomID: string | null }) => Part;
  ConferenceFinishView?: new (call: {
    callManager: CallManagerFace;
    roomID: string | null;
    conference: Backbone.Model;
  }) => Part;
}

export const headingParts: HeadingParts = { SearchButtonView, ConferenceFinishView };
