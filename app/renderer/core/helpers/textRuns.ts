import { ENTITY_LIMIT } from '../../../shared/records';
import { MESSAGE_ENTITY_TYPE } from '../consts';
import { getLinkEntitiesFromText, type TextEntity, withoutRepeats } from './entities';
import { honestLinks } from './honestLinks';
import { isMention, mentionName } from './mentionNames';
import { type DrawnEntity, putInPlace } from './putInPlace';

/** A stretch of text that the same entities cover from end to end, the innermost first. */
export interface TextRun<Entity extends DrawnEntity> {
  start: number;
  end: number;
  substring: string;
  entities: Entity[];
  /** Counted from 0; see `inBlocks`. */
  block: number;
}

/** Characters. A format that cuts a link in two repeats the address, however long that is. */
const ADDRESS_LIMIT = 2_000_000;

const UNSEEN = String.raw`[\s\p{Default_Ignorable_Code_Point}\u2800]`;
/** Up to 4,000 letters, and to the end of a line or a word where there is one. */
const BLOCK = new RegExp(`.{1,4000}(?:[\\n\\r]${UNSEEN}*|$)|.{1,4000}\\s+|.{1,4000}(?!\\p{M})`, 'gsu');
const TEXT_NODE = /.{1,500}/gsu;
/** The engine reads each as a line break. */
const RETURNS = /\r\n?/g;
const BREAK = `\\n(?:(?!\\n)${UNSEEN})*`;
const MORE_BREAKS = new RegExp(`((?:${BREAK}){20})(?:${BREAK})+`, 'gu');

const addressLength = ({ url, href }: TextEntity & { href?: string | null }) =>
  (url?.length ?? 0) + (href?.length ?? 0);

const unlessTooMany = <Entity>(entities: Entity[]) => (entities.length > ENTITY_LIMIT ? [] : entities);

/**
 * What of a text's entities is drawn. Addresses found in the text are added to the caller's list, unless
 * `withoutAddresses` is set: then typed addresses stay plain text. Only a field in which the text is written
 * (`isWritten`) keeps links that read like another site's address.
 */
export function entitiesToDraw(
  text: string,
  entities: TextEntity[],
  withoutAddresses: boolean,
  isWritten = false,
): DrawnEntity[] {
  const applied = withoutAddresses
    ? entities.filter((entity) => entity?.type !== MESSAGE_ENTITY_TYPE.URL)
    : getLinkEntitiesFromText(text, entities);
  const inText = unlessTooMany(withoutRepeats(applied).filter(({ offset }) => offset < text.length));
  const drawn = inText.map((entity) => ({ ...entity, shown: mentionName(entity) }));
  if (isWritten) return drawn;
  const honest = drawn.flatMap((entity) => honestLinks(text, entity));
  return unlessTooMany(honest).sort((one, other) => one.offset - other.offset);
}

/**
 * Cuts a text at every edge of its entities, which come from `entitiesToDraw`, so that few lie in one place; and, if it is
 * only read, at every edge of its blocks.
 */
export function cutIntoRuns<Entity extends DrawnEntity>(
  written: string,
  drawn: readonly Entity[],
  isRead = false,
): TextRun<Entity>[] {
  const { text, entities: inPlace } = putInPlace(written, drawn);
  const entities = inPlace.filter(({ length }) => length > 0);
  const blockEnds = new Set(
    isRead ? Array.from(text.matchAll(BLOCK), ({ index, 0: { length } }) => index + length) : [],
  );
  blockEnds.delete(text.length);
  const edges = entities.flatMap(({ offset, length }) => [offset, offset + length]);
  const [first = 0, ...ends] = [...new Set([0, text.length, ...edges, ...blockEnds])].sort((one, other) => one - other);
  let [start, next, addresses, block] = [first, 0, 0, 0];
  let open: Entity[] = [];

  const runs = ends.map((end) => {
    open = open.filter(({ offset, length }) => offset + length > start);
    for (let entity = entities[next]; entity?.offset === start; entity = entities[++next]) open.push(entity);
    const innermostFirst = open.toSorted((one, other) => (other.type ?? 0) - (one.type ?? 0));
    const mention = open.find(isMention);
    const run = {
      ...{ start, end, substring: text.substring(start, end), block },
      // It is drawn alone: a name is no link.
      entities: mention ? [mention] : innermostFirst,
    };
    start = end;
    if (blockEnds.has(end)) block++;
    addresses += open.reduce((sum, entity) => sum + addressLength(entity), 0);
    return run;
  });
  return addresses > ADDRESS_LIMIT ? cutIntoRuns(text, [], isRead) : runs;
}

/**
 * What is read is laid out block by block, and of text nodes that are short (`toTextNodes`). Measured: the engine's work
 * grows with the square of either length, so that 90,000 letters in one stop it for 10 s.
 */
export function inBlocks<Run extends TextRun<TextEntity>>(runs: readonly Run[]): Run[][] {
  const blocks: Run[][] = [];
  for (const run of runs) {
    const known = blocks[run.block];
    if (known) known.push(run);
    else blocks.push([run]);
  }
  return blocks;
}

/** Of many line breaks in a row only the first 20 are drawn. */
export function toTextNodes({ substring }: TextRun<TextEntity>): string[] {
  return substring.replace(RETURNS, '\n').replace(MORE_BREAKS, '$1').match(TEXT_NODE) ?? [];
}
