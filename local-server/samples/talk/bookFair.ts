import { clip, contact, melody, officeFile, picture, place } from '../attachments';
import type { Scenes } from '../Scenes';

const CHORES = ['the posters', 'the card reader', 'the spare bags', 'the price list', 'the lamps', 'the tablecloth'];

/** Pins of many kinds, one of them far back; links of every kind of preview; a hashtag that is used often. */
export function writeBookFair(scenes: Scenes): void {
  const { state } = scenes;
  const fair = scenes.room('Book fair', 'anna').on(27, '10:00');
  fair.create(['benjamin', 'clara', 'liam', 'yulia'], { description: 'Our stand, from the idea to the last box' });
  fair.say('anna: The stand is *C14*. We build on Thursday and open on Friday at ten.').pinMessage('anna');
  for (let day = 26; day > 6; day--) {
    const chore = CHORES[day % CHORES.length];
    fair.on(day, '11:20').say(`clara: Who takes care of ${chore}? #todo`, 'liam > I do.', 'yulia: Записала.');
  }
  fair.on(6, '9:30').send('clara', picture(state, 'cover')).pinMessage('clara').react('🔥 anna liam', '👍 yulia');
  fair.send('liam', officeFile(state, 'report', 'Stand plan.pdf')).pinMessage('liam');
  fair.send('yulia', place(59.3293, 18.0686), 'Unloading: north gate').pinMessage('yulia');
  fair.on(5, '14:10').say('benjamin: Badges: https://example.com/fair/badges #todo');
  fair.pinMessage('anna', { notifyOthers: true }).react('👍 anna clara');
  fair.say('clara: Something for the screen: https://example.com/films/paper');
  fair.say('yulia: А это на заднюю стену: https://example.com/photos/hills').readBy('anna');

  const screen = scenes.room('Stand screen', 'clara').on(7, '12:00').create(['anna', 'benjamin'], {});
  screen.send('clara', clip(state, 'Loop.webm')).pinMessage('clara');
  screen.send('benjamin', melody(state, 'Morning.mp3', 'morning')).pinMessage('benjamin');
  screen.send('clara', contact('Ines', 'Carver', '+1 202 555 0112', 'ines@fair.example')).pinMessage('anna');
  screen.say('clara: Ines lends us the screen.').readBy('anna');
}
