import { APP_EVENTS, eventBus } from '../core/bus';
import { type ChatAttributes, ChatModel } from '../records/chats';
import { ChatInfoPanelView } from './panel/ChatInfoPanelView';

/** The panel in a column like that of the chats page. */
export function mountPanel(place: HTMLElement, heightPx = 560) {
  place.insertAdjacentHTML(
    'beforeend',
    `<div style="display: flex; justify-content: end; height: ${heightPx}px"><div class="info-panel-wrapper"><div class="info-panel">
      <div id="conference-modal-mode" class="conference--modal"></div><div class="info-panel-inn"></div>
    </div></div></div>`,
  );
  const column = place.lastElementChild?.firstElementChild as HTMLElement;
  return { column, panel: new ChatInfoPanelView({ el: column.querySelector('.info-panel-inn') as HTMLElement }) };
}

/** The record lives for as long as a panel holds it. */
export function selectChat(entry: ChatAttributes): ChatModel {
  const chat = new ChatModel(entry);
  eventBus.trigger(APP_EVENTS.CHAT_SELECTED, chat);
  chat.release();
  return chat;
}
