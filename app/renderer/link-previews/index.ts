/*
 * Gathers what other modules use of the link previews, and registers a source that answers through
 * a callback, handing over undefined where the query gave null.
 */
import type { ServiceSet } from '../core/injector';
import { askAbout } from './linkPreviewQueries';

export { linkCardTemplate } from './linkCardTemplate';
export { linkPreviewQueries } from './linkPreviewQueries';
export { MessageFragmentMetaData } from './MessageFragmentMetaData';

export const linkPreviewServices: ServiceSet = {
  register: (container) =>
    container.set('link.preview.source', {
      // The client encodes the parameter itself.
      getData: (encodedAddress, callback) =>
        void askAbout(decodeURIComponent(encodedAddress)).then((answer) => callback(answer ?? undefined)),
    }),
};
