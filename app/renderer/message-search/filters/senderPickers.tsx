/*
 * Two dialogs let the user pick whose messages a search should find. The one for rooms asks for
 * participants by typed text and draws them page by page, while the one for a private chat offers
 * just the signed-in user and the partner. Both share one modal frame and hand the chosen user's
 * id to `onSelect`. Choosing does not close the dialog here, so the owner must set `isOpen` to
 * false.
 */
import { type PropsWithChildren, useEffect, useRef, useState } from 'react';
import { Hits } from '../../components/hits';
import { BUTTON_TYPES, Button } from '../../components/kit/basics';
import { Modal } from '../../components/kit/frames';
import { SearchField } from '../../components/kit/inputs';
import { List, Skeleton } from '../../components/kit/lists';
import { useDelayedAppearance } from '../../components/kit/resources';
import { loginUserManager } from '../../connection/session';
import { RoomParticipant, UserCard } from '../../contacts';
import { createI18nModule } from '../../core/i18n';
import { type RoomUser, roomParticipantsSearchTexts, useRoomUsers } from '../../records/rooms';
import type { USER_TYPE } from '../../records/users';
import { messageSearchTexts } from '../messageSearchTexts';
import { showFailure } from '../showFailure';

const participantTexts = createI18nModule(roomParticipantsSearchTexts);

interface SenderPickerProps {
  isOpen: boolean;
  onClose(): void;
  onSelect(userId: string): void;
}

interface Members {
  roomId: string;
  excludeUserTypes?: readonly USER_TYPE[];
}

/**
 * `name` becomes the middle of the text keys: 'for-search' gives
 * 'select-participant-for-search-modal-title'. A new name needs its own title and cancel texts.
 */
type FrameProps = Omit<SenderPickerProps, 'onSelect'> & { name: 'for-search' | 'in-personal-chat' };

function PickerModal({ name, isOpen, onClose, children }: PropsWithChildren<FrameProps>) {
  const { t } = messageSearchTexts();
  return (
    <Modal isOpen={isOpen} onClose={onClose}>
      <Modal.Header>{t(`select-participant-${name}-modal-title`)}</Modal.Header>
      <Modal.Body noOverflow>{children}</Modal.Body>
      <Modal.Footer>
        <Button btnType={BUTTON_TYPES.SECONDARY} onClick={onClose}>
          {t(`select-participant-${name}-modal-cancel`)}
        </Button>
      </Modal.Footer>
    </Modal>
  );
}

function FoundRoomParticipants({
  onSelect,
  onRoomParticipantsLoadingError: onError,
  ...members
}: Members & { onSelect(userId: string): void; onRoomParticipantsLoadingError(error: Error): void }) {
  const { t } = participantTexts();
  const [text, setText] = useState('');
  const { users, usersCount, cursor, isLoading, isFetched } = useRoomUsers({ ...members, text, onError });
  const [marked, setMarked] = useState<RoomUser>();
  const list = useRef<HTMLDivElement>(null);
  // Made once, by the state's initializer, so one object serves the field and the list for as long
  // as the dialog's content lives. Its `pick` keeps the `onSelect` of the first render.
  const [hits] = useState(
    () =>
      new Hits<RoomUser>({
        mark: (user, isMarked) => setMarked(isMarked ? user : undefined),
        pick: ({ _id }) => onSelect(_id),
      }),
  );
  useEffect(() => hits.show(text, users, isFetched), [hits, text, users, isFetched]);
  // Runs after the row has been drawn with its mark, since the lookup goes by the attribute in the
  // DOM. 'nearest' leaves a row that is already in view where it is.
  useEffect(() => {
    if (marked) list.current?.querySelector('[data-marked]')?.scrollIntoView({ block: 'nearest' });
  }, [marked]);
  // Loading has two looks: at first the old rows stay and the count goes blank, and once `isSlow`
  // is set, skeletons replace both.
  const isSlow = useDelayedAppearance(isLoading);
  const placeholder = t('participants-serach-placeholder');
  return (
    <div className="sender-picker">
      <SearchField
        placeholder={placeholder}
        inputProps={{ autoFocus: true, 'aria-label': placeholder }}
        loading={isLoading}
        onChange={setText}
        hits={hits}
      />
      <div className="sender-picker__count">
        {isSlow ? <Skeleton.Line /> : !isLoading && `${t('participants-count')}: ${usersCount}`}
      </div>
      {isSlow ? (
        <Skeleton.RepeateContainer className="sender-picker__list">
          <RoomParticipant.Placeholder />
        </Skeleton.RepeateContainer>
      ) : (
        <div ref={list} className="sender-picker__list">
          <List
            items={users}
            itemKey="_id"
            renderItem={(user) => (
              <RoomParticipant attributes={user} isMarked={user === marked} onSelect={({ _id }) => onSelect(_id)} />
            )}
          />
          {cursor}
        </div>
      )}
    </div>
  );
}

export function SelectParticipantInRoomChatModal({ isOpen, onClose, ...choice }: SenderPickerProps & Members) {
  // Without participants there is nothing to choose from, so a loading error is shown and the
  // dialog closes. In the private chat a failing card shows its error and the dialog stays, as the
  // other card may still serve.
  const giveUp = (error: Error) => {
    showFailure(error);
    onClose();
  };
  return (
    <PickerModal name="for-search" isOpen={isOpen} onClose={onClose}>
      <FoundRoomParticipants {...choice} onRoomParticipantsLoadingError={giveUp} />
    </PickerModal>
  );
}

export function SelectParticipantInPersonalChatModal({
  partnerId,
  onSelect,
  ...frame
}: SenderPickerProps & { partnerId: string }) {
  return (
    <PickerModal name="in-personal-chat" {...frame}>
      <UserCard _id={loginUserManager.getUserId() ?? ''} onSelect={onSelect} onError={showFailure} />
      <UserCard _id={partnerId} onSelect={onSelect} onError={showFailure} />
    </PickerModal>
  );
}
