import { PAGE_NAMES } from '../consts';
import { router } from '../navigation';

/** Returns the name of the page that was shown before. Not read off the address: a start shows the chats without one. */
export function navigateToChats(): string | undefined {
  const { currentPage } = router.showParams;
  if (currentPage !== PAGE_NAMES.CHATS) router.navigate(PAGE_NAMES.CHATS);
  return currentPage;
}
