import { ENTITY_LIMIT } from '../../../shared/records';
import { MESSAGE_ENTITY_TYPE } from '../consts';
import { getLinkEntitiesFromText, type TextEntity, withoutRepeats } from './entities';
import { type DrawnEntity, honestLinks } from './honestLinks';

/** A stretch of text that the same entities cover from end to end, the innermost first. */
export interface TextRun<Entity extends DrawnEntity> {
  start: number;
  end: number;
  substring: string;
  entities: Entity[];
}

/** Characters. A format that cuts a link in two repeats the address, however long that is. */
const ADDRESS_LIMIT = 2_000_000;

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
  const drawn = inText.map((entity) => ({ ...entity, shown: undefined }));
  if (isWritten) return drawn;
  const honest = drawn.flatMap((entity) => honestLinks(text, entity));
  return unlessTooMany(honest).sort((one, other) => one.offset - other.offset);
}

/** Cuts a text at every edge of its entities. They come from `entitiesToDraw`, so that few lie in one place. */
export function cutIntoRuns<Entity extends DrawnEntity>(text: string, entities: readonly Entity[]): TextRun<Entity>[] {
  const edges = entities.flatMap(({ offset, length }) => [offset, offset + length]);
  const [first = 0, ...ends] = [...new Set([0, text.length, ...edges])].sort((one, other) => one - other);
  let [start, next, addresses] = [first, 0, 0];
  let open: Entity[] = [];

  const runs = ends.flatMap((end) => {
    open = open.filter(({ offset, length }) => offset + length > start);
    for (let entity = entities[next]; entity?.offset === start; entity = entities[++next]) open.push(entity);
    const innermostFirst = open.toSorted((one, other) => (other.type ?? 0) - (one.type ?? 0));
    const renamed = open.find(({ shown }) => shown);
    const run = { start, end, substring: renamed?.shown ?? text.substring(start, end), entities: innermostFirst };
    // Another entity may cut the link into several pieces; its address still stands only once.
    const isRepeat = renamed && renamed.offset < start;
    start = end;
    addresses += open.reduce((sum, entity) => sum + addressLength(entity), 0);
    return isRepeat ? [] : run;
  });
  return addresses > ADDRESS_LIMIT ? [{ start: 0, end: text.length, substring: text, entities: [] }] : runs;
}
