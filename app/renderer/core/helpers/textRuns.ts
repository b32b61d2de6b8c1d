import { ENTITY_LIMIT } from '../../../shared/records';
import { MESSAGE_ENTITY_TYPE } from '../consts';
import { getLinkEntitiesFromText, type TextEntity, withoutRepeats } from './entities';

/** A stretch of text that the same entities cover from end to end, the innermost first. */
export interface TextRun<Entity extends TextEntity> {
  start: number;
  end: number;
  substring: string;
  entities: Entity[];
}

/** Characters. A format that cuts a link in two repeats the address, however long that is. */
const ADDRESS_LIMIT = 2_000_000;

const addressLength = ({ url, href }: TextEntity & { href?: string | null }) =>
  (url?.length ?? 0) + (href?.length ?? 0);

/**
 * What of a text's entities is drawn. Addresses found in the text are added to the caller's list, unless
 * `withoutAddresses` is set: then typed addresses stay plain text.
 */
export function entitiesToDraw(text: string, entities: TextEntity[], withoutAddresses: boolean): TextEntity[] {
  const applied = withoutAddresses
    ? entities.filter((entity) => entity?.type !== MESSAGE_ENTITY_TYPE.URL)
    : getLinkEntitiesFromText(text, entities);
  const drawn = withoutRepeats(applied).filter(({ offset }) => offset < text.length);
  return drawn.length > ENTITY_LIMIT ? [] : drawn;
}

/** Cuts a text at every edge of its entities. They come from `entitiesToDraw`, so that few lie in one place. */
export function cutIntoRuns<Entity extends TextEntity>(text: string, entities: readonly Entity[]): TextRun<Entity>[] {
  const edges = entities.flatMap(({ offset, length }) => [offset, offset + length]);
  const [first = 0, ...ends] = [...new Set([0, text.length, ...edges])].sort((one, other) => one - other);
  let [start, next, addresses] = [first, 0, 0];
  let open: Entity[] = [];

  const runs = ends.map((end) => {
    open = open.filter(({ offset, length }) => offset + length > start);
    for (let entity = entities[next]; entity?.offset === start; entity = entities[++next]) open.push(entity);
    const innermostFirst = open.toSorted((one, other) => (other.type ?? 0) - (one.type ?? 0));
    const run = { start, end, substring: text.substring(start, end), entities: innermostFirst };
    start = end;
    addresses += open.reduce((sum, entity) => sum + addressLength(entity), 0);
    return run;
  });
  return addresses > ADDRESS_LIMIT ? [{ start: 0, end: text.length, substring: text, entities: [] }] : runs;
}
