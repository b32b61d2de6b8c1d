import { deleteStatus } from '../../core/helpers';
import type { RoomModel } from '../../records/rooms';
import { USER_STATUS } from '../../records/users';

/** Such calls know no speakers, so the people picked for a new room lose that role. */
export function chooseRegularCalls(record: RoomModel): void {
  record.set({ supportedCallTypes: { regular: true, conference: false } });
  for (const pick of record.get('users')?.models ?? []) {
    pick.setUserStatus(deleteStatus(pick.getUserStatus() ?? USER_STATUS.USUAL, USER_STATUS.SPEAKER));
  }
}
