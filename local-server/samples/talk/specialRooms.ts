/*
 * Writes five rooms with unusual rights: two read-only channels, a town hall with roles, calls and
 * guests, a room shared with a customer, and one limited to phones. Each function opens its room,
 * creates it with its members and then tells its story in the order of the calls. That order
 * decides what Anna has already read and which members exist when roles are given.
 */
import { CHAT_TYPE } from '../../chats/entries';
import { SERVICE_ACTION } from '../../messages/content';
import { ROLE } from '../../rooms/Room';
import { albumPicture, officeFile, picture } from '../attachments';
import { emblem } from '../emblems';
import type { Scenes } from '../Scenes';

/**
 * Anna is missing because she opens some of these rooms herself; where another person does, she is
 * added by hand. Samuel has to stay in the list, since the town hall gives him a role.
 */
const EVERYBODY_ELSE = ['benjamin', 'vera', 'dmitry', 'clara', 'elena', 'farid', 'kirill', 'priya', 'samuel', 'yulia'];

export function writeSpecialRooms(scenes: Scenes): void {
  for (const write of [ownChannel, companyChannel, townHall, withGuests, mobileOnly]) write(scenes);
}

function ownChannel(scenes: Scenes): void {
  const news = scenes.room('Product news', 'anna').on(22, '9:00');
  news.create(EVERYBODY_ELSE, {
    readOnly: 1,
    description: 'What has shipped, and what comes next',
    avatar: emblem(scenes.state, 'star'),
  });
  news.say('anna: *Search is twice as fast* since this morning. Thank you, Ben and Kirill!');
  news.on(3, '10:00').say('anna: *Saved baskets* are in testing. Try them and tell me what feels wrong.');
  // Three of the ten members have read the news, so the count of readers is neither none nor all.
  news.readBy('benjamin', 'clara', 'priya');
}

function companyChannel(scenes: Scenes): void {
  const { state } = scenes;
  const news = scenes.room('Новости компании', 'polina').on(25, '9:00');
  // Polina opens this channel, so Anna is an ordinary member here and has to be named.
  news.create(['anna', ...EVERYBODY_ELSE], { readOnly: 1, avatar: emblem(state, 'horn') });
  news.say('polina: Здесь будут только важные объявления. Обсуждаем, как всегда, на кухне.').pinMessage('polina');
  news.on(10, '11:30').send('polina', officeFile(state, 'report', 'Итоги квартала.pdf'), 'Итоги квартала.');
  // Picture 43 follows the numbers 0 to 42 that the photo club's two rooms take.
  news.on(8, '16:00').send('polina', albumPicture(state, 43), 'Фотография месяца. Спасибо, фотоклуб!');
  // Anna reads before the time moves on, which leaves the last announcement unread.
  news.readBy('anna').minutesAgo(170);
  news.send('polina', picture(state, 'lake'), '*Выезд на озеро* состоится! Автобус отходит от офиса в девять.');
}

/** A moderated group with a speaker, a guest and a telephone. */
function townHall(scenes: Scenes): void {
  const hall = scenes.room('Town hall', 'anna').on(13, '14:00');
  hall.create(['grace', 'tessa', ...EVERYBODY_ELSE], { supportedCallTypes: ['conference'] });
  // Roles are bits joined with "|", so Grace is an administrator and a speaker at once. This link
  // is created with no options, so it does not ask for approval as those in joinRequests do.
  hall.update({ link: { create: {} }, extensionNumber: 1 }).giveRole('grace', ROLE.admin | ROLE.speaker);
  hall.giveRole('samuel', ROLE.speaker).addPhone('Warehouse', '+1 202 555 0143').welcomeGuest('nora', 'Nora Ashby');
  hall.say('anna: Grace opens, Samuel has the figures, and Nora tells us how customers see us.');
  // Describes a call that ended with nobody in it; it is kept apart only to shorten the next line.
  const nobodyCame = { unionType: CHAT_TYPE.room, userCount: 0, userFor: { typeDirection: 2 } };
  // An earlier call, opened by Anna, ends at 14:55 before Grace starts hers at 15:00, so an end
  // stands before a start in the chat.
  hall.on(6, '14:55').announce('anna', { actionType: SERVICE_ACTION.callEnded, ...nobodyCame });
  hall.on(6, '15:00').announce('grace', { actionType: SERVICE_ACTION.callStarted, unionType: CHAT_TYPE.room });
  hall.announce('grace', { actionType: SERVICE_ACTION.callSizeLimit }).meeting('grace', 9, 48, 'finished');
  hall.minutesAgo(20).say('grace: The hall is open all day. Come in by the green button above.').readBy('anna');
}

function withGuests(scenes: Scenes): void {
  const talk = scenes.room('Harbour Books', 'liam').on(9, '13:15');
  talk.create(['anna', 'clara'], { description: 'With the customer: mind what you write' });
  // The link is made before the guest is welcomed, as in the town hall.
  talk.update({ link: { create: {} } }).welcomeGuest('owen', 'Owen Pryce');
  talk.say(
    'owen: Hello all! Could our shop have a page in the spring catalogue?',
    'liam > Gladly. Clara needs your logo and three photographs.',
    'owen: My colleague has them. I will send her the link.',
  );
  // The second guest comes after Anna's reading, so her arrival is new to Anna.
  talk.readBy('anna').minutesAgo(260).welcomeGuest('ida', 'Ida Marsh');
}

function mobileOnly(scenes: Scenes): void {
  const talk = scenes.room('Salary review', 'grace').on(8, '16:30');
  talk.create(['anna', 'vera', 'priya', 'samuel'], { avatar: emblem(scenes.state, 'lock') });
  // The line is said before the restriction is switched on, as its "from now on" requires.
  talk.say('grace: From now on this chat opens on phones only.').update({ safeChat: 1, mobileOnlyMessageAccess: 1 });
}
