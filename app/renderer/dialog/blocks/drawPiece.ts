import { MessageView, NewMessagesDividerView, ServiceMessageView } from '../../messages';
import { MessageBlockModel, MessageDayModel, MessageModel, ServiceMessageModel } from '../../records/messages';
import type { OpenChat } from '../OpenChat';
import type { PieceView } from '../scrolling/HistoryWindow';
import type { Piece } from '../scrolling/places';
import { showIfBlocked } from '../selection/selection';
import { ChatBlockView } from './ChatBlockView';
import { MessageBlockView } from './MessageBlockView';

export function drawPiece(model: Piece, chat: OpenChat): PieceView {
  if (model instanceof MessageModel) {
    const view = new MessageView({ ...chat, model }).render();
    showIfBlocked(view.el, chat.selectedMessagesCollection);
    return view;
  }
  if (model instanceof MessageBlockModel) return new MessageBlockView({ model }).render();
  if (model instanceof MessageDayModel) return new ChatBlockView({ model }).render();
  if (model instanceof ServiceMessageModel) return new ServiceMessageView({ ...chat, model }).render();
  return new NewMessagesDividerView().render();
}
