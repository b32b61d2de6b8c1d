/*
 * Raises events on the bus and on the socket channel and checks what the records of one history
 * hold afterwards. Every test starts with an empty history of `ROOM` and with `anna` logged in.
 * `add` puts a message into that history, and `onChannel` raises a server event by the name of its
 * constant. Edits, deletions, read marks and upload progress go over `eventBus`; user data,
 * reactions and pins go over the channel.
 */
import Backbone from 'backbone';
import { beforeEach, expect, test, vi } from 'vitest';
import { loginUserManager } from '../../connection/session';
import { APP_EVENTS, channel, eventBus } from '../../core/bus';
import { raise } from '../../core/bus/raise.fixture';
import { stageEachTest } from '../../testing';
import { MessageModel, type MessageRecord, MessagesCollection, type ServiceMessageModel } from '.';
import {
  FORWARDED,
  idAt,
  messageAt,
  outline,
  person,
  quoting,
  ROOM,
  saying,
  serviceAt,
  withFile,
} from './messages.fixture';

stageEachTest();

let history: MessagesCollection;
beforeEach(() => {
  loginUserManager.setUser({ _id: 'anna', name: 'Anna' });
  history = new MessagesCollection(null, { roomID: ROOM });
});

const add = (record: MessageRecord) => history.addMessage(record) as MessageModel;
const onChannel = (name: keyof typeof APP_EVENTS, event: unknown) =>
  raise(channel('socket-channel'), APP_EVENTS[name], event);

// One person appears in five places: as the sender, as the author of a quote and of a forwarded
// message, in a notice's list of users and as the one who pinned.
test('a new name reaches the sender, the quote, the forward, the block and the lists of members', () => {
  const own = add(messageAt(0, { userID: 'vera' }));
  const reply = add(messageAt(1, quoting(messageAt(0, { userID: 'vera' }))));
  const forward = add(messageAt(2, FORWARDED));
  const [removal, pin] = [
    { actionType: 7, userFrom: person('ben'), users: [person('vera')] },
    { actionType: 21, userFrom: person('vera') },
  ].map((event, index) => history.addMessage(serviceAt(3 + index, event)) as ServiceMessageModel);

  onChannel('USER_DATA_CHANGE', { _id: 'vera', user: { name: 'Vera N.', position: 'Chief' } });

  // The strict comparison also shows that `position` was filtered out: the sender gains nothing
  // but the new name.
  expect(own.get('user')).toEqual({ ...person('vera'), name: 'Vera N.' });
  expect(history.first().messageBlocks.first().get('user').name).toBe('Vera N.');
  // The reply was written by `ben`, so its own name has to stay while the quoted one changes.
  expect(reply.toJSON()).toMatchObject({ name: 'Name of ben', repliedUserName: 'Vera N.' });
  expect(forward.toJSON().forwardedUserName).toBe('Vera N.');
  expect(removal?.toJSON()).toMatchObject({ user: 'Name of ben', message: expect.stringContaining('Vera N.') });
  // The text about the pin keeps the name it was made with, unlike the list of users in the
  // removal above.
  expect(pin?.toJSON().message).toContain('Name of vera');
});

test('a status, a phone number and whatever else no message shows of its author touches no message', () => {
  const [message, notice] = [add(messageAt(0)), history.addMessage(serviceAt(1)) as ServiceMessageModel];
  const onChange = vi.fn();
  // Backbone raises `all` for any event, so even a change of an attribute that no view shows would
  // be caught.
  for (const record of [message, notice, history.first().messageBlocks.first()]) record.on('all', onChange);
  onChannel('USER_DATA_CHANGE', { _id: 'ben', user: { mood: { type: 2 }, phone: '1', doNotDisturb: true } });
  expect(onChange).not.toHaveBeenCalled();
  expect(message.get('user')).toEqual(person('ben'));
});

// `count` is the new total and not a step, while `add` and `del` matter for whether the reaction
// is one's own: `ben` joining leaves `myReaction` true, `anna` leaving makes it false.
test('reactions are counted without a redraw of the bubble', () => {
  const message = add(messageAt(0));
  const heard: string[] = [];
  message.on('all', (name) => heard.push(name));
  const react = (change: object, roomId = ROOM) => {
    onChannel('REACTIONS_CHANGED', {
      roomId,
      messageId: idAt(0),
      reactions: [{ id: 'like', type: 'emoji', ...change }],
    });
    return message.get('reactions')?.map(({ count, myReaction }) => [count, myReaction]);
  };

  expect(react({ count: 0 })).toEqual([]);
  expect(react({ count: 2, add: ['anna'] })).toEqual([[2, true]]);
  expect(react({ count: 3, add: ['ben'] })).toEqual([[3, true]]);
  expect(react({ count: 2, del: ['anna'] })).toEqual([[2, false]]);
  expect(react({ count: 9 }, '3-other')).toEqual([[2, false]]);
  expect(react({ count: 0 })).toEqual([]);
  // Six changes were sent and the one for another room was ignored, which leaves five. A plain
  // `change` must not be among them, since that is what redraws a bubble.
  expect(heard).toEqual(Array(5).fill('change:reactions'));
});

test('pins come one by one and go all at once', () => {
  const messages = [add(messageAt(0)), add(messageAt(1)), add(messageAt(2, { pinnedForAll: 1 }))];
  // The first digit is the pin for all, the second the pin for oneself: `01` is a message pinned
  // with `pinnedForAll: 0`.
  const pins = () => messages.map((each) => `${each.get('pinnedForAll')}${each.get('pinnedForSelf')}`);

  onChannel('MESSAGES_PINNED', { chatId: ROOM, messageId: idAt(0), pinnedForAll: 1 });
  onChannel('MESSAGES_PINNED', { chatId: ROOM, messageId: idAt(1), pinnedForAll: 0 });
  onChannel('MESSAGES_UNPINNED', { chatId: ROOM, messageId: idAt(2) });
  onChannel('ALL_MESSAGES_UNPINNED', { chatId: '3-other' });
  // The third message began with a pin and lost it alone. The other two kept theirs, because the
  // unpinning of everything named another chat.
  expect(pins()).toEqual(['10', '01', '00']);

  onChannel('ALL_MESSAGES_UNPINNED', { chatId: ROOM });
  expect(pins()).toEqual(['00', '00', '00']);
});

test('a read mark reaches its message and all before it, also in its second, but none after it and no unsent one', () => {
  // The positions are minutes, so 1 and 1.005 lie 0.3 seconds apart, within one second. The last
  // record has a local id, as a message has before the server confirms it.
  const records = [messageAt(0), messageAt(1), messageAt(1.005), messageAt(2), messageAt(3, { _id: '_ 3' })];
  const messages = records.map(add);
  const read = (maxMessageId: string, roomID = ROOM) => {
    eventBus.trigger(APP_EVENTS.READ_MESSAGES, { roomID, maxMessageId });
    return messages.map((each) => each.get('seenByCount'));
  };

  expect(read(idAt(2), '3-other')).toEqual([0, 0, 0, 0, 0]);
  // The message at 1.005 stays unread although it shares its second with the one that was read.
  expect(read(idAt(1))).toEqual([1, 1, 0, 0, 0]);
  expect(read(idAt(1.005))).toEqual([1, 1, 1, 0, 0]);
  // No living message has this id, so no creation time can be looked up and the id alone has to
  // place the mark. It is higher than the ids of all the messages here, yet the unsent one stays
  // unread.
  expect(read('f'.repeat(24))).toEqual([1, 1, 1, 1, 0]);
});

test('a message follows its upload under its local id, and its edits under the id that the server gave it', () => {
  const record = messageAt(0, { userID: 'anna', ...withFile('text/plain'), ...saying('Draft') });
  // Until the upload ends the message goes by its local id in place of a server id.
  const message = add({ ...record, _id: record.localID, isFileUploading: true } as MessageRecord);

  eventBus.trigger(APP_EVENTS.UPDATE_PREVIEW_MESSAGE, { localID: record.localID, fileUploadProgress: 40 });
  expect(message.toJSON()).toMatchObject({ fileUploadProgress: 40, message: 'Draft' });

  // The confirmed record has to merge into the model that is already there: the checks below still
  // read the `message` made before the upload.
  add(record);
  eventBus.trigger(APP_EVENTS.UPDATE_MESSAGE, { ...record, message: 'Final', lastUpdated: 5 });
  expect(message.toJSON()).toMatchObject({ message: 'Final', isEdited: true, isFileUploading: false });
});

test('an edit reaches the quotes of its message, and no others', () => {
  const edited = messageAt(0, saying('Draft'));
  const replies = [edited, messageAt(1, saying('Other'))].map((quoted, index) =>
    add(messageAt(2 + index, quoting(quoted))),
  );
  const redraw = vi.fn();
  replies[0]?.on('change', redraw);
  // The same edit comes twice, as it does when it is repeated after a page. The second time must
  // change nothing, hence a single redraw.
  for (const _ of ['once', 'again'])
    eventBus.trigger(APP_EVENTS.UPDATE_MESSAGE, { ...edited, message: 'Final', lastUpdated: 5 });
  expect(replies.map((reply) => reply.toJSON().repliedMessage)).toEqual(['Final', 'Other']);
  expect(redraw).toHaveBeenCalledOnce();
});

test('a deletion under either name takes the row, its selection, its block and its day, and is announced once', () => {
  // A second collection holding the same model, as a selection does. Backbone takes a model out of
  // a collection when the model raises `destroy`.
  const selection = new Backbone.Collection([add(messageAt(0, withFile('image/png')))]);
  for (const record of [messageAt(1, { userID: 'vera' }), serviceAt(2), messageAt(1440)]) add(record);
  // Gives the second day a divider block besides its message, so that the day has to go although a
  // block is left in it.
  history.last().prependInternalMessage();
  const [shared, gallery, dayGone] = [vi.fn(), vi.fn(), vi.fn()];
  eventBus.on(APP_EVENTS.DELETE_SHARED_MESSAGE, shared).on(APP_EVENTS.DELETE_IMAGE_FROM_GALLERY, gallery);
  history.last().on('destroy', dayGone);

  // The first message is deleted twice, once under each name of its id, and the repeat must stay
  // silent.
  for (const deletion of [{ messageID: idAt(0) }, { _id: idAt(0) }, { _id: idAt(2) }, { _id: idAt(1440) }]) {
    eventBus.trigger(APP_EVENTS.DELETE_MESSAGE, deletion);
  }

  expect(outline(history)).toEqual([[[1]]]);
  expect([selection.length, history.findMessageById(idAt(0))]).toEqual([0, null]);
  // The service message is missing here: its deletion is not announced as that of a shared
  // message.
  expect(shared.mock.calls.map(([message]) => message.id)).toEqual([idAt(0), idAt(1440)]);
  // Of the deleted messages just the first holds a picture, so the gallery hears one id.
  expect(gallery.mock.calls).toEqual([[idAt(0)]]);
  expect(dayGone).toHaveBeenCalledOnce();
});

test('a deletion also reaches a record outside the history, and the unsent copy that it names', () => {
  const others = new Backbone.Collection([new MessageModel(messageAt(0))]);
  for (const record of [messageAt(1), messageAt(2, { _id: '_ 2' })]) add(record);

  // The history does not hold message 0, which lives in `others` alone, and `_ 2` is still a local
  // copy: both go.
  eventBus.trigger(APP_EVENTS.DELETE_MESSAGE, { messageID: idAt(0), localID: '_ 2' });
  // Here `localID` names a message that the server has confirmed, so it must survive.
  eventBus.trigger(APP_EVENTS.DELETE_MESSAGE, { messageID: idAt(0), localID: idAt(1) });

  expect([others.length, outline(history)]).toEqual([0, [[[1]]]]);
});

// The notice was made with the pinned message's attributes, so its text would go stale, or outlive
// a deletion, if it did not follow that message.
test('a notice of a pin tells the words of its message as they are edited, and none once it is deleted', () => {
  const pinned = add(messageAt(0, saying('Lunch')));
  const notice = history.addMessage(
    serviceAt(1, { actionType: 22, userFrom: person('ben'), message: pinned.attributes }),
  ) as ServiceMessageModel;
  expect(notice.toJSON().message).toContain('Lunch');
  eventBus.trigger(APP_EVENTS.UPDATE_MESSAGE, messageAt(0, saying('Secret')));
  expect(notice.toJSON().message).toContain('Secret');

  eventBus.trigger(APP_EVENTS.DELETE_MESSAGE, { messageID: idAt(0) });
  expect(notice.toJSON().message).toContain('Deleted message');
});

test('nothing of a released history hears an event', () => {
  const message = add(messageAt(0, { pinnedForAll: 1 }));
  // One record of each kind that listens: a message, a service message and a block.
  const records: Backbone.Model[] = [message, add(serviceAt(1)), history.first().messageBlocks.first()];
  history.release();
  // Not even a change of its own files it again.
  message.set({ selected: true });
  // Listening starts after the release and the change above, so their own events are not counted.
  const heard = vi.fn();
  for (const record of records) record.on('all', heard);

  onChannel('USER_DATA_CHANGE', { _id: 'ben', user: { name: 'Benjamin' } });
  onChannel('ALL_MESSAGES_UNPINNED', { chatId: ROOM });
  eventBus.trigger(APP_EVENTS.READ_MESSAGES, { roomID: ROOM, maxMessageId: idAt(5) });
  eventBus.trigger(APP_EVENTS.UPDATE_MESSAGE, messageAt(0, { message: 'Edited' }));
  eventBus.trigger(APP_EVENTS.DELETE_MESSAGE, { _id: idAt(0) });

  expect(heard).not.toHaveBeenCalled();
});
