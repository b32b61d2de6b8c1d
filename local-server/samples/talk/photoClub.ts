/*
 * Writes two rooms opened by Clara: a club with a long album, and a small room with the safeChat
 * flag. In the club a loop sends the numbered pictures and drops a few other messages between
 * them, then the last days add sounds, clips and an archive. Calls are chained on one room object,
 * so a message belongs to the time set by the nearest on() before it.
 */
import { albumPicture, archive, clip, melody, movingPicture, officeFile } from '../attachments';
import { emblem } from '../emblems';
import type { Scenes } from '../Scenes';

/**
 * The order matters: the first one opens the club, and the loop below hands out pictures by
 * position in this list. Picture 7 goes to 7 % 5 = 2, Timur, whose caption is in Russian. Another
 * order would give the captions to other people.
 */
const PHOTOGRAPHERS = ['clara', 'benjamin', 'timur', 'anna', 'yulia'];
/**
 * Pictures are numbered 0 to 40, so a caption with a higher key would never be used. Numbers 41
 * and 42 go to the second room.
 */
const CLUB_PICTURES = 41;

const CAPTIONS: Record<number, string> = {
  0: 'I will begin. Five in the morning, and worth it.',
  7: 'Три часа шли, пять минут снимали.',
  9: 'Sorry, only the small copy has survived.',
  16: 'We had the whole bay to ourselves.',
  23: 'Успела до ветра!',
  34: 'From the bridge, on my way home.',
  40: 'This one goes on the kitchen wall.',
};

export function writePhotoClub(scenes: Scenes): void {
  for (const write of [photoClub, prototypes]) write(scenes);
}

/** Three months of pictures, and every other kind of attachment. */
function photoClub(scenes: Scenes): void {
  const { state } = scenes;
  const club = scenes.room('Photo club', 'clara').on(88, '18:00');
  // Clara is left out here because the room was already opened in her name.
  club.create(PHOTOGRAPHERS.slice(1), { description: 'One picture a week, at least', avatar: emblem(state, 'star') });
  club.say('clara: The [rules of the club](https://larkfield.example/photo-club) are short.');
  club.send('clara', officeFile(state, 'report', 'A guide to light for beginners, second edition.pdf'));
  club.send('timur', melody(state, 'Intro.mp3'), 'Музыка для нашего слайд-шоу. Будут ещё варианты.');

  for (let index = 0; index < CLUB_PICTURES; index++) {
    // The day falls by two while the time of day varies: picture 0 gets day 85 at 9:10, picture 12
    // day 61 at 11:22, picture 40 day 5 at 9:50. The last one must stay earlier than day 3, used
    // below. Minutes run from 10 to 50 and need no leading zero.
    club.on(85 - index * 2, `${9 + (index % 10)}:${10 + index}`);
    club.send(PHOTOGRAPHERS[index % PHOTOGRAPHERS.length] as string, albumPicture(state, index), CAPTIONS[index]);
    // Sent without a new on(), so the clip shares the time of picture 12 and follows it.
    if (index === 12) club.send('benjamin', clip(state, 'The lake at dawn.webm'));
    if (index === 20) club.send('yulia', officeFile(state, 'budget', 'Взносы на печать.csv'));
    if (index === 27) club.say('benjamin: [The weekend](https://weather.example/lakes) looks clear.');
  }
  // Answers the caption of picture 40, so it has to come straight after the loop.
  club.say('anna > Yes, in the big frame!');

  club.on(3, '12:20').send('yulia', movingPicture(state, 'Качка.gif'), 'Снимала с лодки.');
  club.send('benjamin', clip(state, 'From the old camera.webm', { hasPreview: false }));
  club.send('clara', archive(state, 'Stickers for the album.zip'));
  club.on(2, '17:05').send('timur', melody(state, 'Morning.mp3', 'morning'));
  club.send('timur', melody(state, 'Slow waltz.mp3', 'waltz')).say('clara > This one, I think.');
  club.send('anna', clip(state, 'Balloons.mp4'), 'The first cut of the slide show.').readBy('clara', 'benjamin');
}

/** A safe chat: nothing in it may be saved or forwarded. */
function prototypes(scenes: Scenes): void {
  const { state } = scenes;
  const talk = scenes.room('Next year’s covers', 'clara').on(12, '10:40');
  talk.create(['anna', 'benjamin'], { safeChat: 1, avatar: emblem(state, 'lock') });
  talk.send('clara', albumPicture(state, 41), 'Not for anybody else yet.').send('clara', albumPicture(state, 42));
  talk.send('clara', clip(state, 'Teaser.webm')).send('clara', officeFile(state, 'report', 'Licence.pdf'));
  talk.say('anna: The second one, without a doubt.');
}
