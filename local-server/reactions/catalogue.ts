/*
 * Builds the fixed list of reactions, emoji and drawn ones alike, and finds one by id or tag. The
 * position in the list is what paging goes by.
 */
import { idOf } from '../core';

interface Reaction {
  _id: string;
  type: 'emoji' | 'custom';
  emoji?: string;
  path: string | null;
  tag: string;
  created: number;
}

const CREATED = Date.UTC(2024, 0, 1);

/** The first five are those that a picker offers at once. */
const EMOJI =
  '👍 ❤️ 😂 🔥 🎉 👏 🙏 👀 🤔 😮 😢 👎 😍 😎 😅 😴 🤯 🥳 😡 🤝 💪 👌 ✌️ 🙌 💯 ✅ ❌ ❓ ❗ ⭐ ⚡ 💡 🚀 🏆 🎯 📌 ⏰ ☕ 🍕 🍰 🌈 🌱 🐱 🐞 🙈 🤷 💔';

const DRAWN = { sunny: 'Sunny/cool', whiskers: 'Whiskers/loving', teacup: 'Teacup/glad' };

/**
 * The id is made from the tag, and given reactions are stored under that id, so renaming a tag
 * cuts them off from their entry.
 */
const entry = (tag: string, look: Pick<Reaction, 'type' | 'emoji' | 'path'>): Reaction => ({
  _id: idOf(`reaction ${tag}`),
  tag,
  created: CREATED,
  ...look,
});

const emoji = EMOJI.split(' ').map((each) => entry(each, { type: 'emoji', emoji: each, path: null }));
const drawn = Object.entries(DRAWN).map(([tag, name]) =>
  entry(tag, { type: 'custom', path: `/stickers/${name}/small` }),
);

/**
 * The drawn ones take places 10 to 12, after the first nine emoji.
 */
export const catalogue = [...emoji.slice(0, 9), ...drawn, ...emoji.slice(9)];

/** By its id or its tag. */
export function findReaction(name: string): Reaction | undefined {
  return catalogue.find(({ _id, tag }) => name === _id || name === tag);
}
