/*
 * Writes Anna's private chats, one for each person she talks to and one with herself. The long
 * chat with Ben goes through the kinds of messages, while the shorter ones differ in how they end:
 * with a text, a draft or an attachment. A chat is one object on which calls are chained, and on()
 * or minutesAgo() sets the time for what follows. Calls such as edit, react and save name no
 * message, so they must stand right after the one they are meant for.
 */
import type { ServerState } from '../../core';
import { clip, contact, forwardedFrom, melody, officeFile, picture, place, sticker } from '../attachments';
import type { Scenes } from '../Scenes';
import type { Talk } from '../Talk';

export function writePrivateChats(scenes: Scenes): void {
  // Ben's chat is written first, then the short ones, then Anna's notes to herself.
  for (const write of [withBen, endingInTexts, endingInAttachments, savedMessages]) write(scenes);
}

function withBen(scenes: Scenes): void {
  const { state } = scenes;
  // One object serves the whole story, here and in aboutTheFair, so the time set in one function
  // carries on into the other.
  const ben = scenes.with('benjamin');
  ben
    .on(20, '9:35')
    .say(
      'anna: Morning! How bad would it be to keep a basket for a month instead of a day?',
      'benjamin: Not bad at all. The hard part is what to do when a price changes meanwhile.',
      'anna > Show the new price, and say that it has changed. No surprises at the checkout.',
      'benjamin: Then it is about three days of work.',
      'anna: Three of your days, or three real ones?',
      'benjamin: Five real ones 🙂',
    );
  ben.on(13, '16:45').say('benjamin: Saved baskets work on my machine. Do you want to break them before Igor does?');
  // Two lines in a row by one author, then a reply by the other.
  ben.say(
    'anna: With pleasure.',
    'anna: Broken. I added the same lamp from two tabs.',
    'benjamin > That took you a minute.',
  );
  ben.on(8, '12:20').send('benjamin', picture(state, 'lake'), 'Where I was while you were all in meetings.');
  ben.say('anna > That is not fair.').send('benjamin', sticker(state, 'sun'));
  // Has to stay between day 8 and day 1, because it writes days 6 and 4 into the same chat.
  aboutTheFair(ben, state);
  ben.on(1, '17:05').say('anna: Can we go through the checkout tomorrow at 10?');
  // The edit turns 10 into 11 in the question just written. It must come before Ben's answer,
  // which already speaks of eleven and would otherwise be the last message.
  ben.edit('Can we go through the checkout tomorrow at 11?').say('benjamin: Eleven is good.').readBy('anna');
  // Written after Anna's last reading, so these two lines are news to her.
  ben.minutesAgo(9).say('benjamin: The checkout is on the test stand now.', 'benjamin: Coffee first?').pin();
}

/** Every kind of message, and a reply to each, in the chat that a newcomer opens first. */
function aboutTheFair(ben: Talk, state: ServerState): void {
  // The call with 0 is the one that Anna missed, as her line explains; the call back has 65.
  ben.on(6, '10:15').call('incoming', 0).say('anna: Sorry, I was on the train. Calling you back.').call('outgoing', 65);
  // One message carries most of the marks that withEntities reads: struck B, bold C, an underlined
  // sentence, a link with words of its own and a hashtag. The author's name ends at the first
  // colon, and the second one belongs to the text.
  ben.say(
    'benjamin: For the record: we have a stand at the book fair, hall ~B~ *C*. ^Badges must be ordered by Friday^, on [the exhibitors’ page](https://example.com/fair/badges). #fair',
  );
  ben.react('👍 anna').save();
  ben.send('anna', officeFile(state, 'report', 'Stand offer.pdf')).say('benjamin > Cheaper than last year. Sign it.');
  // share takes a file name and no state, unlike send, which is given a ready attachment.
  ben.share('benjamin', 'Who is at the stand.xlsx').say('anna > I took Saturday morning.');
  ben.send('benjamin', contact('Ines', 'Carver', '+1 202 555 0112', 'ines@fair.example'));
  ben.say('anna > Is she the one with the keys?', 'benjamin: The keys, the tables and the only extension lead.');
  // The reaction belongs to the picture, so it is chained before Ben's reply.
  ben.on(4, '15:30').send('anna', picture(state, 'cover')).react('🔥 benjamin');
  ben.say('benjamin > That goes on the back wall, two metres high.');
  ben.send('benjamin', clip(state, 'For the screen.webm'), 'And this on the screen, in a loop.');
  ben.send('benjamin', melody(state, 'Background.mp3')).say('anna > For three days? We will be asked to leave.');
  ben.say('benjamin: The code for the store room is 4417.').answerInVain('anna', 'Not in the chat, please!');
  // The Arabic caption puts a text that runs from right to left among lines that run from left to
  // right.
  ben.send('anna', forwardedFrom(state, 'farid'), 'شكرًا على الدعوة! سأكون هناك يوم السبت.');
  ben.say('anna: That is a yes from Farid. The floor plan is at example.com/fair/plan');
  ben.send('benjamin', place(59.3293, 18.0686), 'Exhibition hall, north gate').say('anna > See you at the entrance.');
  ben.send('anna', sticker(state, 'tea')).say('benjamin > Bring a big pot.');
}

function endingInTexts(scenes: Scenes): void {
  const vera = scenes.with('vera').on(9, '10:10');
  vera.say('vera: Анна, добрый день! Когда планируете отпуск?', 'anna: Добрый! Сразу после релиза, на две недели.');
  // Anna has read the question but not answered it, which leaves room for the draft below.
  vera.minutesAgo(100).say('vera: Напомните точные даты, пожалуйста. И кто вас заменит?').readBy('anna');
  // The draft breaks off in the middle of a sentence, at the point where Vera's second question
  // would be answered.
  vera.draft('С двенадцатого по двадцать пятое, а заменит меня');

  const grace = scenes.with('grace').on(2, '9:15');
  grace.say('grace: The board asks for one slide on the release. One, Anna.', 'anna > One slide, small letters.');
  // The pin is set by Anna with pinForAll off, on the last message, which is her own reply.
  grace.pinMessage('anna', { pinForAll: false });
  // Grace reads last, so Anna's reply counts as seen.
  grace.readBy('grace');

  const kirill = scenes.with('kirill').minutesAgo(75);
  // No readBy follows here, unlike in the chat with Grace, so Anna's answer is left without a
  // reader.
  kirill.say('kirill: Что писать на кнопке: «Оплатить» или «Заказать»?', 'anna: «Оплатить», и рядом сумму.');

  const maria = scenes.with('maria').on(3, '14:40');
  maria.say('anna: Мария, посмотрите условия подарочных карт?', 'maria: Посмотрела. Срок действия — один год.');
  // The edit changes Maria's answer from one year to three. It works on the latest message, so
  // Anna's reading comes after it.
  maria.edit('Посмотрела. Срок действия — три года, меньше нельзя.').readBy('anna');

  const meiling = scenes.with('meiling').on(4, '11:25').say('anna: Has anybody heard when the servers move?');
  // Mei-Ling sends the message, but its words come from Dmitry: the sender and the source of a
  // forwarded message are given apart.
  meiling.send('meiling', forwardedFrom(scenes.state, 'dmitry'), 'В субботу с 8 до 10 стенды будут недоступны.');
  meiling.readBy('anna');

  const oleg = scenes.with('oleg').on(14, '8:50').say('oleg: Образцы приехали, лежат на складе.', 'anna: Спасибо!');
  // The chat is muted first and gets a further line afterwards with no reading, so it ends as a
  // muted chat with something new in it.
  oleg.mute().on(6, '8:45').say('oleg: Образцы всё ещё на складе.');
}

/**
 * Eight chats, each with another kind of last message: picture, office file, shared file, clip,
 * sound, contact, place and sticker. Keep the attachment last when adding lines, or the chat no
 * longer shows its kind at the end.
 */
function endingInAttachments(scenes: Scenes): void {
  const { state } = scenes;

  const clara = scenes.with('clara').minutesAgo(35).say('anna: Is there a cover yet?', 'clara: Fresh from the desk:');
  // The one chat of this group without a readBy, so Clara's picture stays new to Anna.
  clara.send('clara', picture(state, 'cover'));

  const dmitry = scenes.with('dmitry').on(1, '11:40').say('anna: Дмитрий, сколько мы потратили на серверы?');
  dmitry.send('dmitry', officeFile(state, 'budget', 'Расходы.csv')).readBy('anna');

  const farid = scenes.with('farid').on(2, '16:05').say('farid: Four in ten leave at the delivery step.');
  // The file must follow Anna's reply, because she asks for it there.
  farid.say('anna > That many? Show me.').share('farid', 'Checkout funnel.xlsx').readBy('anna');

  const igor = scenes.with('igor').on(1, '9:10').say('anna: Как отпуск?', 'igor: Ни одной ошибки не нашёл.');
  igor.send('igor', clip(state, 'Озеро.webm')).readBy('anna');

  const jonas = scenes.with('jonas').on(5, '15:20').say('jonas: New music for callers on hold. Bearable?');
  jonas.send('jonas', melody(state, 'On hold.mp3')).readBy('anna');

  const hannah = scenes.with('hannah').on(3, '12:45').say('anna: Who was the researcher you liked so much?');
  hannah.send('hannah', contact('Leila', 'Haddad', '+1 202 555 0178', 'leila@research.example')).readBy('anna');

  const liam = scenes.with('liam').on(7, '13:30').say('anna: Where do we meet the people from Harbour Books?');
  liam.send('liam', place(59.3251, 18.0711), 'The café on the old square').readBy('anna');

  const natalia = scenes.with('natalia').on(8, '10:05').say('anna: Наталья, выздоравливайте!');
  natalia.send('natalia', sticker(state, 'tea')).readBy('anna');
}

function savedMessages(scenes: Scenes): void {
  // The other chats are opened by the login of the person Anna talks to; with her own login she is
  // on both sides.
  const saved = scenes.with('anna').on(10, '18:00');
  saved.send('anna', officeFile(scenes.state, 'report', 'Quarterly report.pdf'));
  // A single message of four lines: the line breaks are part of the text, while separate arguments
  // would make separate messages.
  saved.on(1, '8:15').say('anna: Before the release:\n– the slide for Grace\n– texts for gift cards\n– cake');
}
