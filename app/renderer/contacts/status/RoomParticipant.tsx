import type { RoomUser } from '../../records/rooms';
import { useRoleIconByStatus } from '../../records/users';
import { PersonPlaceholder, PersonRow } from './PersonRow';

/** One member of a room. The kit's `List` puts the list item around it. */
export function RoomParticipant({
  attributes,
  isMarked,
  onSelect,
}: {
  attributes: RoomUser;
  isMarked?: boolean;
  onSelect?(member: RoomUser): void;
}) {
  const roleIcon = useRoleIconByStatus(attributes.status);
  return <PersonRow person={attributes} badge={roleIcon} isMarked={isMarked} onClick={() => onSelect?.(attributes)} />;
}

RoomParticipant.Placeholder = PersonPlaceholder;
