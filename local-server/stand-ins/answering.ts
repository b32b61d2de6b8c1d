/*
 * Lets people without a window answer in a demo. answerSoon picks who was addressed by a new
 * message and prepares three steps for each of them: come online and read, start typing, then send
 * a line. takeSteps runs them one by one on a timer, with a pause before each, and keeps one timer
 * per person and room. The timers and a counter of answers belong to one server and are shared by
 * its chats.
 */
import { writableChat } from '../chats/Chat';
import { CHAT_TYPE, type Entry } from '../chats/entries';
import { found, perServer, Refusal, randomId, type ServerState, USER_TYPE, type User } from '../core';
import { decipher, encipher } from '../messages/cipher';
import { MESSAGE_TYPE } from '../messages/content';
import { type Message, mentionsIn } from '../messages/Message';
import { sendMessage } from '../messages/posting';
import { readUpTo, sendAction } from '../messages/reading';
import { setPresent } from './presence';

const USUAL_PAUSE_MS = 1200;

const ANSWERS = {
  en: {
    question: [
      'Good question. Let me check and get back to you.',
      'I think so, yes.',
      'Not sure yet. I will know by tonight.',
    ],
    other: ['Got it, thanks!', 'Sounds good to me.', 'Thanks, I will have a look after this meeting.', 'Noted 👍'],
  },
  ru: {
    question: ['Хороший вопрос. Уточню и напишу.', 'Думаю, да.', 'Пока не знаю, к вечеру будет ясно.'],
    other: ['Принято, спасибо!', 'Хорошо, договорились.', 'Спасибо, посмотрю после встречи.', 'Отлично 👍'],
  },
};

export const answeringOf = perServer(
  ({ options }) => ({
    /** Between reading, typing and answering. Nobody answers without it. */
    pauseMs: options.isDemo ? USUAL_PAUSE_MS : undefined,
    timers: new Map<string, NodeJS.Timeout>(),
    answerCount: 0,
  }),
  ({ timers }) => {
    // Stops the steps that are still waiting, so that none runs against a server that has been put
    // away.
    for (const timer of timers.values()) clearTimeout(timer);
  },
);

/** Whoever was written to, privately or by a mention, and has no window reads, types and answers one line. */
export function answerSoon(state: ServerState, message: Message): void {
  if (answeringOf(state).pauseMs === undefined) return;
  const { roomID, authorId, content } = message;
  const mentioned = mentionsIn(content);
  // The author is left out, so nobody answers their own message. In a group only those mentioned
  // go on; in a private chat the other side always does.
  const addressees = state.store
    .all<Entry>('SELECT * FROM entries WHERE roomID = ? AND userId != ?', roomID, authorId)
    .filter(({ userId, chatType }) => chatType === CHAT_TYPE.private || mentioned.includes(userId))
    .map(({ userId }) => found(state.users.get(userId), 'User'))
    .filter(({ _id, type }) => type === USER_TYPE.inner && !state.lines.hasWindow(_id));
  for (const user of addressees) {
    // The chat is checked again at each call, because it may have been deleted or closed for
    // writing during a pause.
    const type = (isTyping: boolean) =>
      sendAction(state, user, writableChat(state, user, roomID), 'typing', isTyping ? 'start' : 'stop');
    // With a pause of 1200 ms the message is read after 1.2 seconds, typing starts after 2.4 and
    // the answer arrives after 3.6.
    const steps = [
      () => {
        setPresent(state, user._id, true);
        readUpTo(state, user, message.id);
      },
      () => type(true),
      () => {
        // Typing ends before the answer is sent, or the sign could stay on beside the finished
        // message.
        type(false);
        // The content is stored enciphered, so it is read in clear to choose an answer, and the
        // answer is enciphered again.
        const text = encipher(chooseAnswer(state, user, decipher(content.message ?? '')));
        sendMessage(state, user, roomID, randomId(), { type: MESSAGE_TYPE.text, message: text });
      },
    ];
    // The timers start once the message is stored, so no step can run for a change that was not
    // kept. The key holds both user and room, so one person can be answering in two chats at the
    // same time.
    state.store.afterCommit(() => takeSteps(state, `${user._id} ${roomID}`, steps));
  }
}

/** A further message starts the steps over, so that several lines in a row get one answer. */
function takeSteps(state: ServerState, key: string, [step, ...rest]: (() => void)[]): void {
  const { timers, pauseMs } = answeringOf(state);
  // Drops the step that was waiting under this key. When called from a step that has just run, its
  // timer is spent and this does nothing.
  clearTimeout(timers.get(key));
  if (!step) return void timers.delete(key);
  const take = () => {
    try {
      // Each step is a change of its own. The next one is planned only after it succeeds, so an
      // error ends the chain.
      state.store.change(step);
      takeSteps(state, key, rest);
    } catch (error) {
      // Refused when the chat is a channel, or has gone meanwhile.
      if (!(error instanceof Refusal)) console.error('A sample person failed to answer', error);
    }
  };
  timers.set(key, setTimeout(take, pauseMs));
}

function chooseAnswer(state: ServerState, user: User, text: string): string {
  // The text decides if it has any letter, and one Cyrillic letter is enough for Russian. A text
  // such as "👍" or "42" has none, so the answering user's name decides.
  const language = /\p{Script=Cyrillic}/u.test(/\p{L}/u.test(text) ? text : user.name) ? 'ru' : 'en';
  const answers = ANSWERS[language][text.includes('?') ? 'question' : 'other'];
  // The counter goes up with each answer and is shared by both languages and lists. At 5 it picks
  // index 2 from three answers, or index 1 from four, so answers in a row vary.
  return answers[answeringOf(state).answerCount++ % answers.length] as string;
}
