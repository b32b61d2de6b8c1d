import Backbone from 'backbone';
import { PAGE_NAMES } from '../consts';
import { navigate } from '../navigation';

/** Returns the name of the page that was shown before. */
export function navigateToChats(): string {
  const [page = ''] = Backbone.history.getFragment().split(/[/?]/);
  if (page !== PAGE_NAMES.CHATS) navigate(PAGE_NAMES.CHATS);
  return page;
}
