import type { TextEntity } from './entities';

/** An entity as it is drawn. */
export interface DrawnEntity extends TextEntity {
  /** What it reads instead of its own text. */
  shown?: string;
}

/** Characters. The longest honest text has as many. */
const MOST_ADDED = 100_000;

const endOf = ({ offset, length }: TextEntity) => offset + length;

/** From the start of the text. Of two in one place only the first can be read. */
function findShown<Entity extends DrawnEntity>(entities: readonly Entity[]): Entity[] {
  const found: Entity[] = [];
  let [end, added] = [0, 0];
  const shown = entities.filter((entity) => entity.shown !== undefined);
  for (const entity of shown.sort((one, other) => one.offset - other.offset)) {
    if (entity.offset < end) continue;
    found.push(entity);
    end = endOf(entity);
    added += Number(entity.shown?.length) - entity.length;
  }
  return added > MOST_ADDED ? [] : found;
}

/**
 * The text as it is drawn, and its entities where they lie then: whoever counts, cuts, copies or quotes it does so with
 * what is read. Those that cannot be shown have no length.
 */
export function putInPlace<Entity extends DrawnEntity>(
  text: string,
  entities: readonly Entity[],
): { text: string; entities: readonly Entity[] } {
  if (entities.every(({ shown }) => shown === undefined)) return { text, entities };
  const found = findShown(entities);
  const places = new Map<number, number>();
  let [read, position, next] = ['', 0, 0];
  const edges = new Set(entities.flatMap((entity) => [entity.offset, endOf(entity)]));
  for (const edge of [...edges].filter(Number.isInteger).sort((one, other) => one - other)) {
    for (let entity = found[next]; entity && entity.offset < edge; entity = found[++next]) {
      read += text.slice(position, entity.offset) + entity.shown;
      position = endOf(entity);
    }
    // An edge within what reads otherwise moves to its end.
    places.set(edge, read.length + Math.max(0, edge - position));
  }

  const isFound = new Set(found);
  const placeOf = (edge: number) => places.get(edge) ?? edge;
  const moved = entities.map((entity) => {
    const { shown, ...more } = entity;
    const offset = placeOf(entity.offset);
    const isLost = shown !== undefined && !isFound.has(entity);
    return { ...more, offset, length: isLost ? 0 : placeOf(endOf(entity)) - offset } as Entity;
  });
  return { text: read + text.slice(position), entities: moved };
}
