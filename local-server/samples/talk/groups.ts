import { SERVICE_ACTION } from '../../messages/content';
import { ROLE } from '../../rooms/Room';
import { officeFile, picture, sticker, textDocumentFile } from '../attachments';
import { emblem } from '../emblems';
import type { Scenes } from '../Scenes';

export function writeGroups(scenes: Scenes): void {
  for (const write of [weeklySync, springRelease, kitchen, supportDesk, design, budget, handbook, officeMove])
    write(scenes);
}

function weeklySync(scenes: Scenes): void {
  const { state } = scenes;
  const sync = scenes.room('Weekly sync', 'anna');
  sync.on(21, '9:40').send('anna', officeFile(state, 'agenda', 'Agenda.txt'), 'The agenda. Add what I forgot.');
  sync.say('dmitry: Добавьте, пожалуйста, переезд серверов. Минут пять.', 'anna > Added as the last point.');
  sync.on(21, '10:00').meeting('anna', 11, 35, 'finished');
  sync
    .on(14, '9:50')
    .say('igor: Опоздаю минут на десять, начинайте без меня.', 'anna: We will keep your part for the end.');
  sync.on(14, '10:00').meeting('anna', 12, 60, 'finished');
  sync.announce('anna', { actionType: SERVICE_ACTION.callTimeLimit, maxConferenceDuration: 3600 });
  sync.say('grace: Saved by the bell. Let us keep it to half an hour next time.');
  sync
    .on(7, '11:05')
    .say(
      'anna: What we agreed:\n1. The spring release is frozen in two weeks\n2. Clara shows the catalogue on Thursday\n3. Nobody deploys on Fridays',
      'kirill > Третий пункт — это про меня? 😄',
      'benjamin: It is about all of us, Kirill. But mostly about you.',
    );
  sync.react('😂 anna vera igor', '👍 grace');
  sync.minutesAgo(55).say('anna: Anything for the next agenda?', 'farid: Ten minutes for the survey results, please.');
  sync.readBy('anna').say('vera: И график отпусков: пора утверждать.').pin();
}

function springRelease(scenes: Scenes): void {
  const release = scenes.room('Release planning', 'anna').on(19, '10:15');
  release.create(['benjamin', 'priya', 'kirill', 'igor'], {
    description: 'Everything that must be true before we ship',
    avatar: emblem(scenes.state, 'sprout'),
  });
  release.say(
    'anna: Welcome! Three things go into this release: the new checkout, saved baskets and gift cards.',
    'priya: The first two are fine. Gift cards depend on the bank, and the bank is slow.',
    'anna > Then they go behind a switch, and we ship with or without them.',
  );
  release.update({ name: 'Spring release' }).add('tessa', 'meiling').giveRole('priya', ROLE.admin);
  release
    .on(12, '14:20')
    .say(
      'igor: Прогнал корзину на старых телефонах. Если повернуть экран во время оплаты, заказ создаётся дважды.',
      'kirill > Воспроизвёл. Кнопка не блокируется, чиню.',
      'meiling: Please refuse the second order on the server as well. A disabled button protects nobody.',
      'benjamin: Agreed, I will take that half.',
    );
  release.on(11, '9:30').say('kirill: Исправление на тестовом стенде.', 'igor: Проверил, *больше не повторяется*.');
  release.on(5, '16:10').say('priya: Two admins is one too many. It is your release, Anna.').giveRole('priya', 0);
  release.say('tessa: The release notes are drafted. I am away next week, so comments by Thursday, please.');
  release.edit('The release notes are drafted. I am away next week, so comments by _Wednesday_, please.');
  release.readBy('anna').minutesAgo(24);
  release.say('priya: The bank has answered: gift cards are approved 🎉');
  release.react('🎉 benjamin kirill igor tessa', '🔥 meiling kirill', 'sunny igor');
  release.say(
    'benjamin: @anna do we switch them on at once, or a week after the release?',
    'kirill: Я бы подождал неделю. Спокойнее будет.',
  );
}

function kitchen(scenes: Scenes): void {
  const { state } = scenes;
  const talk = scenes.room('Кухня', 'natalia').on(20, '12:30');
  talk.create(['anna', 'dmitry', 'kirill', 'oleg', 'polina', 'timur', 'yulia', 'clara'], {
    description: 'Обо всём, кроме работы',
    avatar: emblem(state, 'cup'),
  });
  talk.say('natalia: Кофемашину починили. Пожалуйста, не лейте в неё молоко.', 'oleg: Это был эксперимент.');
  talk.react('😂 anna dmitry yulia', 'teacup clara');
  talk.on(6, '13:05').say('yulia: Кто идёт обедать?', 'timur: Я через пять минут.', 'anna: Wait for me!').mute();
  talk.minutesAgo(40).say('polina: На кухне яблочный пирог. Повода нет, просто яблоки.', 'dmitry > Уже иду.');
  talk.send('clara', sticker(state, 'tea'));
  talk.say('kirill: Оставьте кусочек, я на созвоне!', 'oleg: Поздно.', 'polina: Кирилл, я спрятала один за чайником.');
}

const TICKET_SUBJECTS = [
  'the parcel went to the old address',
  'the invoice shows the wrong company',
  'a gift card is not accepted',
  'the password letter never comes',
  'an order was charged twice',
  'the catalogue does not open on a tablet',
  'a customer wants another size',
];
const TICKET_ANSWERS = [
  'liam > I know them, I will call.',
  'igor > Воспроизвёл, передал разработчикам.',
  'oleg > Проверил по складу, сегодня решим.',
  'liam > Answered and closed.',
  'igor > Такое уже было, ответил клиенту.',
];

/** Anna has fallen behind by 120 messages. */
function supportDesk(scenes: Scenes): void {
  const desk = scenes.room('Support desk', 'jonas').on(16, '9:00');
  desk.create(['anna', 'liam', 'igor', 'oleg'], { avatar: emblem(scenes.state, 'letter') });
  for (let ticket = 0; ticket < 75; ticket++) {
    desk.on(5 - Math.floor(ticket / 15), `${9 + Math.floor((ticket % 15) / 2)}:${(ticket % 2) * 30}`);
    desk.say(
      `jonas: Ticket ${4100 + ticket}: ${TICKET_SUBJECTS[ticket % TICKET_SUBJECTS.length]}.`,
      TICKET_ANSWERS[ticket % TICKET_ANSWERS.length] as string,
    );
    if (ticket === 14) desk.readBy('anna');
  }
}

function design(scenes: Scenes): void {
  const { state } = scenes;
  const talk = scenes.room('Catalogue', 'clara').on(15, '11:00').create(['anna', 'yulia', 'tessa'], {});
  talk.update({ avatar: emblem(state, 'pencil') }).send('clara', picture(state, 'lake'), 'For the travel pages.');
  talk.say('yulia > Красота! Можно её и в рассылку?', 'clara: Of course. I will cut a wide one for you.');
  talk.on(2, '15:30').say('anna: The printer needs the files by the end of the month.', 'clara: They will have them.');
  talk.update({ name: 'Spring catalogue' }).readBy('anna');
}

/** Anna is a plain member here. */
function budget(scenes: Scenes): void {
  const { state } = scenes;
  const talk = scenes.room('Бюджет на год', 'elena').on(18, '10:30');
  talk.create(['anna', 'vera', 'grace', 'priya', 'samuel'], { avatar: emblem(state, 'bars') });
  talk.send('elena', officeFile(state, 'budget', 'Бюджет.csv'), 'План и факт. По командировкам перерасход.');
  talk.say('samuel > That is the trade fair. It will pay for itself.', 'elena: Записала. Проверю в июне.');
  talk.on(4, '12:10').share('vera', 'Заявки отделов.xlsx', { caption: '@all внесите заявки до пятницы.' });
  talk.readBy('anna').on(1, '15:00').meeting('elena', 4, 20, 'missed');
}

/** A document of every kind, and a file to convert. */
function handbook(scenes: Scenes): void {
  const talk = scenes.room('Team handbook', 'anna').on(9, '10:15').create(['benjamin', 'vera', 'clara', 'farid'], {});
  const text = 'Welcome to Larkfield Studio.\n\n1. Your first day\n2. Whom to ask\n3. Holidays';
  talk.share('anna', 'Welcome.docx', { text, caption: 'A first draft. Write straight into it.' });
  talk.share('farid', 'Who is on duty.xlsx', { text: 'Monday, Ben\nTuesday, Vera\nWednesday, Farid' });
  talk.share('clara', 'The first week.pptx', { text: 'Five days, five slides.' });
  talk.on(8, '14:40').share('anna', 'How a release travels.pintel', { text: 'Idea -> Review -> Test -> Release' });
  talk.share('vera', 'Оценки новичков.docx', { hasReadLink: false, caption: 'Только для нас, без ссылки.' });
  const report = textDocumentFile(scenes.state, 'report.final.docx', 'What our newcomers asked most');
  talk.send('benjamin', report, 'Could somebody convert this, so that we can all edit it?').readBy('anna');
}

function officeMove(scenes: Scenes): void {
  const talk = scenes.room('Переезд на третий этаж', 'vera').on(24, '9:20');
  talk.create(['anna', 'natalia', 'dmitry', 'oleg', 'hannah'], {});
  talk.say('vera: Переезжаем в четверг. Коробки у Натальи, подпишите свои.', 'dmitry: Мониторы не трогайте, я сам.');
  talk.on(17, '17:00').say('natalia: Всё перевезли. Потерялся один фикус.', 'hannah: It is with me, and it is happy.');
  talk.remove('oleg').leave('hannah').readBy('anna');
}
