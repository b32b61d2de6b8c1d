interface IconOptions {
  size?: { width?: number | string; height?: number | string };
  /** Beside `size` they would be ignored. */
  width?: never;
  height?: never;
  color?: string;
  [option: string]: unknown;
}

/** What a caller may tell an icon. Single icons read parameters of their own besides. */
export interface IconContext {
  class?: string;
  name?: string;
  namespace?: string;
  modification?: string | null;
  options?: IconOptions | null;
  [parameter: string]: unknown;
}

/** Gives the markup of one `svg` element, and always the same for the same context. */
export type IconTemplate = (context?: IconContext) => string;

export type IconMap = Readonly<Record<string, IconTemplate>>;

/** How menu items, rows and tooltips carry an icon that is drawn later. */
export interface IconRecord {
  iconType: string;
  iconNamespace: string;
  iconClass?: string;
  iconModification?: string;
  iconOptions?: IconOptions;
}
