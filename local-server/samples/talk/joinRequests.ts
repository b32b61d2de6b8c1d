/*
 * Fills four rooms that are entered through a link with approval, and leaves their requests in
 * different states: accepted, rejected, cancelled and still open. Each room is created and gets
 * its link before anybody asks to join. Anna stands on both sides: she asks to enter three of the
 * rooms and owns the fourth, where the others ask her.
 */
import { emblem } from '../emblems';
import type { Scenes } from '../Scenes';

const BY_APPROVAL = { link: { create: { byApproveAccess: 1 } } } as const;

/** In the order of time, since all of it also lands in Anna's notifications. */
export function writeJoinRequests(scenes: Scenes): void {
  const { state } = scenes;

  const photos = scenes.room('Фотоклуб', 'timur').on(23, '17:10').create(['yulia', 'roman'], {}).update(BY_APPROVAL);
  photos.on(11, '12:00').ask('anna').settle('anna', 'accepted');
  photos.say('timur: Анна, добро пожаловать! Тема месяца — отражения.', 'anna: Спасибо! Пойду искать лужи.');
  // Timur reads before Maria is added, and Anna after it, so only her reading covers that change.
  photos.readBy('timur').add('maria').readBy('anna');

  const duty = scenes.room('Дежурные', 'dmitry').on(10, '9:00').create(['kirill'], {}).update(BY_APPROVAL);
  duty.ask('anna').settle('anna', 'rejected');

  const running = scenes.room('Running club', 'anna').on(7, '8:30');
  running.create(['benjamin', 'hannah', 'jonas'], { avatar: emblem(state, 'flag') }).update(BY_APPROVAL);
  running.say('anna: Five kilometres round the park, Wednesdays at eight.', 'jonas: Is walking allowed?');
  running.say('hannah > Encouraged. I have put the link on the notice board.').readBy('anna');
  running.on(5, '10:00').ask('vera', 'dmitry', 'clara', 'elena', 'farid', 'grace', 'oleg').settle('oleg', 'cancelled');
  // Thirteen requests are open after this line: seven from the line above, less the cancelled one,
  // and these seven.
  running.on(2, '13:00').ask('igor', 'kirill', 'maria', 'liam', 'natalia', 'meiling', 'priya');
  // The reading has to stay between the requests: the two that follow are then new to Anna.
  scenes.notifications().readBy('anna');
  running.minutesAgo(130).ask('roman', 'yulia');

  const council = scenes.room('Совет по архитектуре', 'roman').on(12, '11:00');
  council.create(['priya', 'meiling'], { avatar: emblem(state, 'book') }).update(BY_APPROVAL);
  // No settle follows, so Anna's own request stays open.
  council.say('roman: Собираемся раз в две недели. Предложения присылайте заранее.').on(1, '10:20').ask('anna');
}
