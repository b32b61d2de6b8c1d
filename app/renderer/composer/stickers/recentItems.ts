import { loginUserManager } from '../../connection/session';
import { log } from '../../core/logging';
import { localStorageManager } from '../../core/storage';

export type PanelKind = 'emoji' | 'sticker';

const MAX_RECENT = 20;
const FIELD = { emoji: 'emoji', sticker: 'fullPic' } as const;

const keyOf = (kind: PanelKind) => `recent-${kind}-${loginUserManager.getUserId()}`;

/** Emoji, or paths of stickers; newest first. Whatever is damaged in the stored list is passed over. */
export function readRecent(kind: PanelKind): string[] {
  const stored = localStorageManager.getFromJson(keyOf(kind));
  const values = Array.isArray(stored) ? stored.map((entry) => entry?.[FIELD[kind]]) : [];
  return values.filter((value) => value && typeof value === 'string').slice(0, MAX_RECENT);
}

/** One that is used again keeps its place, so that the hand finds it there. */
export function saveRecent(value: string, kind: PanelKind): void {
  const recent = readRecent(kind);
  if (recent.includes(value)) return;
  const entries = [value, ...recent].slice(0, MAX_RECENT).map((each) => ({ [FIELD[kind]]: each }));
  try {
    localStorageManager.setAsJson(keyOf(kind), entries);
  } catch (error) {
    log.warn('The recent items could not be stored', String(error));
  }
}
