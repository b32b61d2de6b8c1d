import { SearchButtonView } from '../../message-search';

interface Part {
  el: Element;
  render(): unknown;
  remove(): unknown;
}

/** What other features put into the heading. Where a part is absent, the heading draws no control for it. */
interface HeadingParts {
  SearchButtonView?: new (chat: { chatType?: number; _id?: string; roomID: string | null }) => Part;
}

export const headingParts: HeadingParts = { SearchButtonView };
