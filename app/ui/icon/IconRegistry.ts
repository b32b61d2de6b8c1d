import type { IconContext, IconMap, IconTemplate } from './iconTypes';

/** Markup that the template engine inserts as it is. */
export class SafeMarkup {
  constructor(readonly string: string) {}

  toHTML(): string {
    return this.string;
  }

  toString(): string {
    return this.string;
  }
}

export class IconRegistry {
  constructor(readonly iconList: Readonly<Record<string, IconMap>>) {}

  /** Null for a name that the namespace lacks. An unknown namespace is a slip of the caller's, and throws. */
  get(name?: string | null, namespace?: string | null, context?: IconContext | null): SafeMarkup | null {
    const template = this._getTemplate(name, namespace);
    return template ? new SafeMarkup(template(context ?? {})) : null;
  }

  private _getTemplate(name?: string | null, namespace?: string | null): IconTemplate | undefined {
    if (!namespace) return undefined;
    const map = ownEntry(this.iconList, namespace);
    if (!map) throw new Error(`Couldnt find icon namespace:${namespace}`);
    return name ? ownEntry(map, name) : undefined;
  }
}

function ownEntry<T>(table: Readonly<Record<string, T>>, key: string): T | undefined {
  return Object.hasOwn(table, key) ? table[key] : undefined;
}
