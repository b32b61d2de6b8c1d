/*
 * Checks that the open dialog for adding people gives way to a notice without 'Save' when the user
 * loses the administrator's role.
 */
import { expect, test } from 'vitest';
import { ConferenceModel } from '../../call-engine';
import { button, roomStageEachTest, sees } from '../../testing/roomStage';
import { createGroupEditor } from './createGroupEditor';

const stage = roomStageEachTest();

test('the right to add people to a group call takes their open dialog along', async () => {
  const { chat, server } = stage;
  const target = { roomID: chat.roomID ?? '', typeUnion: 3, targetID: server.roomId, targetId: server.roomId };
  const call = new ConferenceModel({ _id: 'call', ...target });
  const editor = createGroupEditor(call, chat).open();
  stage.onClose(() => {
    editor.remove();
    call.destroy();
  });
  await sees('Adding participants');
  // The rest of the room is copied, so only the user's status changes, and it does so while the
  // dialog is open.
  chat.set({ room: { ...chat.get('room'), userStatus: 0 } });
  await sees('You are no longer an administrator');
  await expect.element(button('Save')).not.toBeInTheDocument();
  await button('Close').click();
});
