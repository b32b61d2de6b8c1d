import { BaseApiService, CLIENT_ERROR, type DataCallback, type ErrorCallback, OUTDATED } from '../../connection/rest';
import { loginUserManager } from '../../connection/session';
import { tell } from '../../core/alerts';
import { getRandomString } from '../../core/helpers';
import type { MessageModel } from '../../records/messages';
import { showNotice } from '../requests/showNotice';

interface Copies {
  roomID: string;
  id: string[];
  /** One for each id: a request that is sent twice makes each copy once. */
  localID: string[];
}

class FavoritesApiService extends BaseApiService {
  copy(copies: Copies, success?: DataCallback, error?: ErrorCallback) {
    return this.postRequest('/message/favorites', copies, success, error);
  }
}

export function favoritesSend(copies: Copies, success?: DataCallback, error?: ErrorCallback): void {
  new FavoritesApiService().copy(copies, success, error);
}

/** Copies the messages into the user's saved messages, and tells the user how it went. */
export function sendToFavorites(messages: readonly MessageModel[]): void {
  const id = messages.map((message) => String(message.id));
  favoritesSend(
    { roomID: loginUserManager.getPersonalChatRoomID(), id, localID: id.map(() => `_${getRandomString()}`) },
    () => showNotice('message-to-favorites'),
    (failure) => {
      if (failure !== OUTDATED && failure.status !== CLIENT_ERROR.UNAUTHORIZED) tell('error', 'try-later');
    },
  );
}
