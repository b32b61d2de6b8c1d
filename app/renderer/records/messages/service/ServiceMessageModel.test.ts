/*
 * Checks the sentences that service messages show, in English and in Russian. Each case builds a
 * model from a raw event and reads its toJSON, which lineOf flattens into one string for
 * comparison. The wording also depends on state outside the event: the language of the stage, the
 * server version and the current chat, so these are set before the model is built.
 */
import Backbone from 'backbone';
import { beforeEach, describe, expect, test } from 'vitest';
import { appStateManager } from '../../../core/app-state';
import { unescapeHtml } from '../../../core/helpers';
import { runServerVersion } from '../../../core/helpers/serverVersion.fixture';
import { stageEachTest } from '../../../testing';
import { SERVICE_MESSAGE_ACTION_TYPE, ServiceMessageModel } from '..';
import { saying, serviceAt } from '../messages.fixture';

/**
 * The name doubles as the id, so the name is all that a case has to give.
 */
const named = (...names: string[]) => names.map((name) => ({ _id: name, name }));
/**
 * The event is spread last and can replace the defaults: a call that brings its own userFrom loses
 * Ben's name with it.
 */
const dataOf = (event: object) =>
  new ServiceMessageModel(serviceAt(0, { userFrom: named('Ben')[0], text: 'Team', ...event })).toJSON();

/** Who, a bar, the sentence; "(missed)" for a missed call. */
function lineOf(event: object): string {
  // Escaping is undone so that the tables can hold plain quotes; the bold tags of the sentence
  // remain visible.
  const { user, message, missedCall } = dataOf(event);
  return `${user ? `${user} | ` : ''}${unescapeHtml(message)}${missedCall ? ' (missed)' : ''}`;
}

/**
 * Directions first, then statuses. They are separate scales, so OUT and TALKING can both be 2.
 */
const [IN, OUT, TALKING, MISSED, FINISHED, REJECTED] = [1, 2, 2, 4, 5, 6];
const call = (actionType: number, typeDirection: number, status: number, userCount = 0, unionType = 3) => {
  // Event 15 carries its direction and status in userFor, the other calls in userFrom.
  const side = actionType === 15 ? 'userFor' : 'userFrom';
  // From 0 to 65 000 milliseconds, which reads as 1 min 5 sec.
  return { actionType, [side]: { typeDirection, status }, userCount, unionType, beginTime: 0, endTime: 65_000 };
};
const NOT_SUPPORTED = 'This message is not supported in your version of the app';
const MARKUP = '<img src=x onerror=alert(1)>';

describe('in English', () => {
  stageEachTest();
  // The join requests, events 17 to 20, need a recent enough server. Version 1.10.0 is newer than
  // 1.9.0 as numbers, though it would sort before it as text.
  beforeEach(() => runServerVersion('1.10.0'));

  // Added users are cut to five names, so 50 000 leave 49995 more, but users who came by link are
  // cut to three. A count of 3 in a finished conference reads as 2 participants besides the
  // reader, whereas a missed one shows the full count. The duration limit is in seconds: 5400 is 1
  // h 30 min. Event 15 with FINISHED and a count of 0 still reads as missed or rejected.
  test.each<[object, string]>([
    [{ actionType: 1 }, 'Ben | created the group "Team"'],
    [{ actionType: 2 }, 'Ben | left the group'],
    [{ actionType: 3, users: named('A', 'B') }, 'Ben | added <b>A, B</b> to the group "Team"'],
    [
      { actionType: 3, users: named(...Array(50_000).fill('x'.repeat(500))) },
      `Ben | added <b>${Array(5).fill('x'.repeat(500)).join(', ')} and 49995 more users</b> to the group "Team"`,
    ],
    [{ actionType: 4 }, 'Ben | is now an administrator of the group'],
    [{ actionType: 5 }, 'Ben | changed the group name to "Team"'],
    [{ actionType: 6 }, 'Ben | changed group photo'],
    [{ actionType: 7, users: named('A') }, 'Ben | removed <b>A</b> from the group "Team"'],
    [call(8, IN, MISSED, 1), 'You missed a conference call, attended by <b>1 participant</b> (missed)'],
    [call(8, IN, REJECTED), 'You missed a conference call (missed)'],
    [call(8, IN, FINISHED, 3), 'You and <b>2 participants</b> took part in a conference call – 1 min 5 sec'],
    [call(9, OUT, FINISHED), 'Outgoing call – 1 min 5 sec'],
    [call(9, OUT, MISSED), 'Outgoing call – busy'],
    [call(9, IN, REJECTED), 'Missed call (missed)'],
    [call(9, IN, TALKING), 'Incoming call'],
    [
      { actionType: 10, maxConferenceDuration: 5400 },
      'There is a call duration limit in your organization plan of 1 h 30 min',
    ],
    [{ actionType: 11, users: named(...'ABCDE') }, 'A, B, C and 2 more users | connected by link'],
    [{ actionType: 12 }, 'Ben | is no longer an administrator of the group'],
    [{ actionType: 14, unionType: 1 }, 'The call has started'],
    [{ actionType: 14, unionType: 3 }, 'The meeting has started'],
    [call(15, IN, FINISHED, 2, 1), 'Incoming call – 1 min 5 sec'],
    [call(15, IN, FINISHED, 0, 1), 'Missed call (missed)'],
    [call(15, IN, MISSED, 4), 'You missed a conference call (missed)'],
    [call(15, OUT, MISSED, 2), 'You and <b>1 participant</b> took part in a conference call – 1 min 5 sec'],
    [call(15, OUT, FINISHED, 0, 1), 'Call rejected (missed)'],
    [call(15, OUT, FINISHED), 'Meeting rejected (missed)'],
    [{ actionType: 16 }, NOT_SUPPORTED],
    [{ actionType: 17 }, '<b>Ben</b> submitted the request to join the Team'],
    [{ actionType: 18 }, '<b>Ben</b> canceled the request to join the Team'],
    [{ actionType: 19 }, 'Your request to join the chat <b>Team</b> has been accepted'],
    [{ actionType: 20 }, 'Your request to join the chat <b>Team</b> has been rejected'],
    [{ actionType: 21, messages: [{ deleted: 1 }] }, '<b>Ben</b> pinned <b>deleted message</b>'],
    [{ actionType: 22, message: { isDeleted: true } }, '<b>Ben</b> pinned <b>Deleted message</b>'],
    [{ actionType: 22, message: { type: 1, ...saying('Lunch') } }, '<b>Ben</b> pinned <b>message Lunch</b>'],
  ])('%j reads: %s', (event, line) => {
    expect(lineOf(event)).toBe(line);
  });

  test('no name and no text of the server becomes markup, whatever the event', () => {
    // Runs through the enum itself, so an action type added later is covered without a new case.
    for (const actionType of Object.values(SERVICE_MESSAGE_ACTION_TYPE)) {
      const [userFrom] = named(MARKUP);
      const side = { ...userFrom, status: MISSED };
      // Both sides carry the name and a status, so calls of either sort find their data. Even the
      // count is markup, because a number from the server may arrive as text.
      const fields = { userFrom: side, userFor: side, users: [userFrom], text: MARKUP, userCount: MARKUP };
      const data = dataOf({ actionType, ...fields, message: { type: 1, message: MARKUP } });
      // Must hold first: the text for a failed message contains no markup, so the next check would
      // pass without testing anything.
      expect(data.isMessageNotValid, String(actionType)).toBeUndefined();
      // The sentence's own bold tags are removed, and any '<' that is left would come from a name
      // or text that was not escaped. The action type labels a failure.
      expect(data.message.replace(/<\/?b>/g, ''), String(actionType)).not.toContain('<');
    }
  });

  // In turn: no action type, an incoming conference still in progress, a call without userFor, and
  // users that are not a list. In each the event's own message is markup, and must be replaced by
  // the fixed text.
  test.each([{}, call(8, IN, TALKING), { actionType: 15 }, { actionType: 3, users: 'A' }])(
    'an event without words, %j, never shows the message that came with it',
    (event) => {
      expect(dataOf({ ...event, message: MARKUP })).toMatchObject({
        message: 'Failed to load message',
        isMessageNotValid: true,
      });
    },
  );

  test('a join request is a notice that may lead to its chat, on a server that has them', () => {
    expect(dataOf({ actionType: 19, chatId: '3-a' })).toMatchObject({ isFromSystem: true, canGoToChat: true });
    // Without a chatId there is nowhere to go, and the flag is false rather than absent.
    expect(dataOf({ actionType: 19 }).canGoToChat).toBe(false);
    runServerVersion('1.9.0');
    // On the older server the notice still counts as coming from the system, but its kind is
    // unsupported.
    expect(dataOf({ actionType: 17 })).toMatchObject({ isFromSystem: true, isMessageNotSupported: true });
  });
});

// Checks what English does not show: a channel is named differently from a group, and the verb
// changes with the number of users.
describe('in Russian', () => {
  stageEachTest({ language: 'ru' });

  // One user by link takes the singular verb and five take the plural, with the word for the 2
  // remaining users in its own form.
  test.each<[object, string]>([
    [{ actionType: 1 }, 'Ben | создал(а) канал «Team»'],
    [{ actionType: 3, users: named('A') }, 'Ben | добавил(а) <b>A</b> в канал «Team»'],
    [{ actionType: 11, users: named('A') }, 'A | присоединился(лась) по ссылке'],
    [{ actionType: 11, users: named(...'ABCDE') }, 'A, B, C и еще 2 пользователя | присоединились по ссылке'],
    [{ actionType: 12 }, 'Ben | снят(а) с роли администратора канала'],
  ])('%j in a channel reads: %s', (event, line) => {
    // The chat must be current before lineOf builds the model. A true isReadOnlyChatWithout is
    // what makes the wording speak of a channel.
    appStateManager.updateCurrentChat(Object.assign(new Backbone.Model(), { isReadOnlyChatWithout: () => true }));
    expect(lineOf(event)).toBe(line);
  });
});
