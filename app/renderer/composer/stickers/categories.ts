/*
 * Turns the emoji table, the server's packs and the stored recent values into one shape, Category,
 * which the pages draw without knowing the source. The lists are built anew at each call, so
 * recent items and texts are those of that moment.
 */
import groups from 'unicode-emoji-json/data-by-group.json';
import { addressOnServer } from '../../records/messages';
import { readRecent } from './recentItems';
import type { StickerPack } from './StickersCollection';
import { stickerTexts } from './stickerTexts';

interface PanelItem {
  /** The emoji, or the sticker's path. */
  value: string;
  /**
   * Recent emoji have none, since only their value is stored.
   */
  name?: string;
  picture?: string;
}

export interface Category {
  id: string;
  title: string;
  /** In the bar: an icon of the registry, or a picture. */
  icon?: string;
  picture?: string;
  items: PanelItem[];
}

/**
 * Each row holds an id that is also the key of its title, an icon, and the slugs of the groups
 * that it joins.
 */
const EMOJI_CATEGORIES = [
  ['smileysEmotion', 'smileys-emotion', ['smileys_emotion', 'people_body']],
  ['animalsNature', 'animals-nature', ['animals_nature']],
  ['foodDrink', 'food-drink', ['food_drink']],
  ['travelPlaces', 'travel-places', ['travel_places']],
  ['activities', 'activities', ['activities']],
  ['objects', 'objects', ['objects']],
  ['symbols', 'symbols', ['symbols']],
  ['flags', 'flags', ['flags']],
] as const;

export function emojiCategories(): Category[] {
  const { t } = stickerTexts();
  // A slug that the table lacks adds no items and raises no error.
  return EMOJI_CATEGORIES.map(([id, icon, slugs]) => ({
    id,
    icon,
    title: t(id),
    items: slugs
      .flatMap((slug) => groups.find((group) => group.slug === slug)?.emojis ?? [])
      .filter(({ unicode_version, emoji_version }) => unicode_version !== '12.0' && emoji_version !== '12.1')
      .map(({ emoji, name }) => ({ value: emoji, name })),
  }));
}

export function recentEmoji(): Category {
  return { id: 'recent', icon: 'recent', title: ' Recent', items: readRecent('emoji').map((value) => ({ value })) };
}

export function stickerCategories(packs: StickerPack[]): Category[] {
  const { t } = stickerTexts();
  const list = readRecent('sticker').map((fullPic) => ({ fullPic }));
  const recent = { name: 'recent', mainTitlePic: '/assets/images/recent-sticker.svg', list };
  // Ids are given after the recent list is put in front: the first pack is 0 without it and 1 with
  // it.
  return [...(list.length > 0 ? [recent] : []), ...packs].map((pack, index) => ({
    id: String(index),
    title: pack.name,
    picture: addressOnServer(pack.mainTitlePic),
    items: pack.list.map(({ fullPic }, position) => ({
      value: fullPic,
      name: t('sticker', { number: position + 1 }),
      picture: addressOnServer(fullPic),
    })),
  }));
}
