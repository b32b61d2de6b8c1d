import { IconButton } from '../../components/kit/basics';
import { Icon } from '../../components/kit/icons';
import { PublicResourceImg, useLostPicture } from '../../components/kit/resources';
import { createI18nModule } from '../../core/i18n';
import { MessageUnpinModalStore } from '../../message-actions';
import { Attachment } from '../../messages';
import { ActiveChatStore, type ChatModel } from '../../records/chats';
import { fileAddress, isPinnedMessageKey } from '../../records/messages';
import { useChatOfPins } from '../useChatOfPins';
import { MessagePinStore } from './MessagePinStore';
import { usePinnedMessage } from './usePinnedMessage';
import './banner.css';

const bannerTexts = createI18nModule({
  unpin: { ru: 'Открепить сообщение', en: 'Unpin the message' },
  list: { ru: 'Все закрепленные сообщения', en: 'All pinned messages' },
});

function Preview({ storedName }: { storedName: string }) {
  const [isLost, lose] = useLostPicture();
  if (isLost) return null;
  return (
    <span className="pinned-banner__preview">
      <PublicResourceImg src={fileAddress(storedName)} draggable={false} onError={lose} />
    </span>
  );
}

function Bar({ roomId, mayUnpin }: { roomId: string; mayUnpin: boolean }) {
  const { t, pinnedMessage, isSingleMessage } = usePinnedMessage(roomId);
  const { t: label } = bannerTexts();
  const isListOpen = ActiveChatStore.use.isPinnedMessagesDrawerOpen();
  const toggleList = ActiveChatStore.use.togglePinnedMessageDrawer();
  if (!pinnedMessage) return null;

  const { _id, serial, message, textOptions, attachmentType, preview, pinnedForAll } = pinnedMessage;
  const askToUnpin = () => MessageUnpinModalStore.getState().open({ id: _id, isPinnedForAll: Boolean(pinnedForAll) });
  return (
    <div className="pinned-banner">
      <button
        type="button"
        className="pinned-banner__jump"
        data-always-acts
        // Whoever double-clicks everything means one step: two would pass over every other pin.
        onClick={({ detail }) => detail !== 2 && MessagePinStore.getState().goToPinnedMessage(_id)}
      >
        {preview && <Preview key={_id} storedName={preview} />}
        <span className="pinned-banner__lines">
          <span className="pinned-banner__title">
            {t('pinned-message', { serial: isSingleMessage ? null : serial })}
          </span>
          <span className="pinned-banner__line">
            {attachmentType && <Attachment.Icon type={attachmentType} iconProps={{ size: 16 }} />}
            <span className="pinned-banner__text">
              {isPinnedMessageKey(message) ? t(message, textOptions) : message}
            </span>
          </span>
        </span>
      </button>
      {isSingleMessage && mayUnpin && (
        <IconButton aria-label={label('unpin')} onClick={askToUnpin}>
          <Icon.Close size={20} />
        </IconButton>
      )}
      {!isSingleMessage && (
        <IconButton aria-label={label('list')} aria-expanded={isListOpen} onClick={toggleList}>
          <Icon.PinList size={24} />
        </IconButton>
      )}
    </div>
  );
}

export function MessagesPinnedBanner({ chatModel }: { chatModel: ChatModel }) {
  const { roomID, mayUnpin } = useChatOfPins(chatModel);
  return roomID && <Bar key={roomID} roomId={roomID} mayUnpin={mayUnpin} />;
}
