/*
 * Shows the chips, the pickers and the details modal in the gallery with made-up data. Where a
 * component would ask the server, its query cache is filled beforehand under the same key that the
 * component reads.
 */
import type { GalleryPage } from '../../ui/GalleryPage';
import { queryClient } from '../connection/query';
import { MessageModel } from '../records/messages';
import { MessageDetailsModal, MessageFooterReactions, ReactionsList, ReactionsSelect, reactionsQueries } from '.';
import { MessageDetailsSeenByQueries } from './details/detailsQueries';

const EMOJI = '👍 ❤️ 😂 🔥 🎉 👏 🙏 👀 🤔 😮 😢 👎 😍 😎 😅 😴 🤯 🥳 😡 🤝 💪 👌 🙌 💯'.split(' ');
const NAMES = ['Ben Okafor', 'Вера Соколова', 'Clara Jensen', 'Priya Raman', 'Кирилл Орлов', 'Tessa Moreau'];

/**
 * The emoji doubles as the id, so the ids in `reactions` match the catalogue and the user's own
 * one is marked in the picker.
 */
const list = EMOJI.map((emoji) => ({ _id: emoji, type: 'emoji' as const, emoji, path: null, tag: emoji, created: 0 }));
/**
 * The counts show both forms of the counter: 1250 reads 1.2K and 12 stays as it is. The second
 * reaction is the user's own.
 */
const reactions = [1250, 12, 3, 1].map((count, index) => {
  const emoji = EMOJI[index] as string;
  return { id: emoji, type: 'emoji', emoji, count, myReaction: index === 1 };
});
const message = () => ({ model: new MessageModel({ _id: 'm', reactions }), onAddReaction() {}, onRemoveReaction() {} });

function fillCatalogue(): void {
  // A list of 24 is shorter than a page of 42, so no second page is asked for.
  const page = { list, page: 1, size: 42, totalCount: list.length };
  queryClient.setQueryData(reactionsQueries.getReactions().queryKey, { ...page, list: list.slice(0, 5) });
  queryClient.setQueryData(reactionsQueries.getInfiniteReactions().queryKey, { pages: [page], pageParams: [1] });
}

export default {
  states: {
    chips: () => (
      <div className="reaction-chips">
        <MessageFooterReactions {...message()} />
      </div>
    ),
    picker() {
      fillCatalogue();
      return <ReactionsSelect {...message()} />;
    },
    'picker, open'(place) {
      // Clicks the see-more cell, the last child while the strip is collapsed. Once it is open the
      // sentinel comes last, so a repeated call finds no button.
      const open = () => place.querySelector<HTMLElement>('button:last-child')?.click();
      return (
        <div ref={open}>
          <ReactionsList messageId="m" myReactionsIds={['❤️', '👀']} />
        </div>
      );
    },
  },
  scenes: {
    details() {
      const readers = NAMES.map((name, index) => ({
        _id: name,
        name,
        avatar: {},
        messageReadAt: 1.7e12 - index * 4e5,
      }));
      // This query caches bare arrays, not page objects as the catalogue does. The key must equal
      // the one that `list('m')` builds.
      queryClient.setQueryData([MessageDetailsSeenByQueries.baseKey, 'm'], { pages: [readers], pageParams: [1] });
      const flags = { isOpen: true, isSeenByAvailable: true, isReactionsAvailable: true };
      return <MessageDetailsModal {...flags} messageId="m" seenByCount={6} reactions={reactions} onClose={() => {}} />;
    },
  },
} satisfies GalleryPage;
