import { markCallsSeen } from '../../call-history/chatsWithCalls';
import { privateChat } from '../../chats/Chat';
import { found, idOf } from '../../core';
import { phoneUser } from '../../rooms/phones';
import type { Scenes } from '../Scenes';

type Row = [
  login: string,
  daysAgo: number,
  time: string,
  direction: 'incoming' | 'outgoing',
  outcome: number | 'missed' | 'refused',
  media?: 'video',
];

/** Calls that the chats say nothing of, newest last. A number is their length in seconds. */
const PRIVATE_CALLS: Row[] = [
  ['oleg', 20, '9:05', 'outgoing', 94],
  ['natalia', 19, '16:20', 'incoming', 41],
  ['samuel', 18, '13:10', 'incoming', 'refused'],
  ['liam', 16, '11:45', 'outgoing', 612],
  ['meiling', 15, '10:30', 'incoming', 238],
  ['jonas', 14, '15:00', 'outgoing', 'missed'],
  ['hannah', 13, '9:20', 'incoming', 1805, 'video'],
  ['maria', 12, '14:05', 'outgoing', 330],
  ['igor', 11, '9:40', 'outgoing', 75],
  ['elena', 10, '12:00', 'incoming', 52],
  ['farid', 8, '17:15', 'outgoing', 960, 'video'],
  ['kirill', 7, '10:10', 'incoming', 18],
  ['grace', 7, '11:00', 'outgoing', 4350, 'video'],
  ['priya', 5, '9:15', 'incoming', 421],
  ['dmitry', 4, '18:30', 'incoming', 'missed'],
  ['dmitry', 3, '9:05', 'outgoing', 130],
  ['clara', 2, '11:20', 'incoming', 303],
  ['vera', 2, '17:40', 'incoming', 'missed'],
  ['priya', 1, '8:50', 'incoming', 'missed'],
  ['benjamin', 1, '10:58', 'outgoing', 742, 'video'],
];

/** Their last calls are news to Anna. */
const UNSEEN = ['vera', 'priya'];

const NUMBERS = [
  ['Ines Carver', '12025550112', 9, '13:30', 187],
  ['Harbour Print', '12025550164', 3, '16:05', 64],
] as const;

const DESK_CALLS = 80;
const DESK_CALLS_PER_DAY = 6;

export function writeCalls(scenes: Scenes): void {
  for (const [login, daysAgo, time, direction, outcome, media] of PRIVATE_CALLS) {
    scenes
      .with(login)
      .on(daysAgo, time)
      .keepCall(direction, outcome, media === 'video');
  }
  for (const [name, phone, daysAgo, time, seconds] of NUMBERS) {
    const chat = privateChat(anna(scenes), phoneUser(scenes.state, { name, phone }));
    scenes.in(chat).on(daysAgo, time).keepCall('outgoing', seconds);
  }
  const desk = scenes.room('Support desk', 'jonas');
  for (let number = 0; number < DESK_CALLS; number++) {
    const [day, turn] = [Math.floor(number / DESK_CALLS_PER_DAY), number % DESK_CALLS_PER_DAY];
    desk
      .on(15 - day, `${9 + turn}:${10 + ((number * 7) % 45)}`)
      .keepMeeting(number % 3 ? 'jonas' : 'liam', 3 + (number % 3), 2 + (number % 9));
  }
  scenes.room('Release planning', 'anna').on(2, '14:00').keepMeeting('anna', 5, 25);

  const unseen = UNSEEN.map((login) => scenes.with(login).chat.roomID);
  const budget = scenes.room('Бюджет на год', 'elena').chat.roomID;
  const { state } = scenes;
  for (const roomID of state.store.column<string>('SELECT DISTINCT roomID FROM callParts')) {
    if (![...unseen, budget].includes(roomID)) markCallsSeen(state, idOf('anna'), roomID);
  }
}

const anna = ({ state }: Scenes) => found(state.users.get(idOf('anna')), 'User');
