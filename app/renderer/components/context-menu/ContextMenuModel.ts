import type { ComponentType } from 'react';
import type { IconRecord } from '../../../ui/icon';
import { Attribute, Model } from '../../core/mvc';
import { ControlModel } from '../view';
import {
  CONTEXT_MENU_POSITION,
  CONTEXT_MENU_WIDTH,
  type ContextMenuPosition,
  INNER_OFFSETS,
  type InnerOffsets,
  STATE_ITEM,
  type SubviewPosition,
} from './constants';

export interface ContextMenuItem {
  /** Unique within the menu, submenus included. */
  option: string | number;
  title: string;
  /** An icon of the registry, or the address of a picture. */
  icon?: IconRecord | { image: string };
  action?(): unknown;
  submenu?: ContextMenuItem[];
  isDisabled?: boolean;
  /** It leaves, deletes or removes. */
  isDanger?: boolean;
}

/** What the attached component gets besides its own props. */
export interface MenuSubviewProps {
  onOpenFullList(): void;
  onClose(): void;
}

interface ContextMenuAttributes {
  items: ContextMenuItem[];
  $targetEl: JQuery;
  cursorPosition?: { clientX?: number; clientY?: number };
  position?: ContextMenuPosition;
  /** The menu stands at the cursor, and marks what it belongs to. */
  isAtCursor?: boolean;
  /** The menu begins where the target does: one that stands at the left of its part would else cover the next part. */
  isAtStart?: boolean;
  width?: number;
  innerOffsets?: InnerOffsets;
  beforeClose?(): unknown;
  subviewPosition?: SubviewPosition;
  subview?: { component: ComponentType<never>; props?: object };
  [ownAttribute: string]: unknown;
}

/** Whoever right-clicks looks at the mouse. A button, and the menu key, open the menu beside the target. */
export function pointerOf(event?: { type?: string; button?: number; clientX?: number; clientY?: number }) {
  const { type, button, clientX, clientY } = event ?? {};
  return { cursorPosition: { clientX, clientY }, isAtCursor: type === 'contextmenu' && button === 2 };
}

function stamp(items: ContextMenuItem[] = []): void {
  for (const item of items) {
    Object.assign(item, { state: item.submenu ? STATE_ITEM.MULTIPLE : STATE_ITEM.SINGLE, STATE_ITEM });
    stamp(item.submenu ?? []);
  }
}

@Model({
  defaults: {
    position: CONTEXT_MENU_POSITION.DEFAULT,
    width: CONTEXT_MENU_WIDTH.SMALL,
    innerOffsets: INNER_OFFSETS.DEFAULT,
  },
})
export class ContextMenuModel extends ControlModel<ContextMenuAttributes> {
  @Attribute items!: ContextMenuItem[];
  @Attribute $targetEl!: JQuery;
  @Attribute cursorPosition?: ContextMenuAttributes['cursorPosition'];
  @Attribute position!: ContextMenuPosition;
  @Attribute isAtCursor?: boolean;
  @Attribute isAtStart?: boolean;
  @Attribute width!: number;
  @Attribute innerOffsets!: InnerOffsets;
  @Attribute beforeClose?: () => unknown;
  @Attribute subviewPosition?: SubviewPosition;
  @Attribute subview?: ContextMenuAttributes['subview'];

  onClose(): void {
    this.beforeClose?.();
  }

  /** Options come back from the markup as texts. */
  findItem(items: ContextMenuItem[], option: string): ContextMenuItem | undefined {
    for (const item of items) {
      const found = String(item.option) === option ? item : this.findItem(item.submenu ?? [], option);
      if (found) return found;
    }
    return undefined;
  }

  getItemByOption(option: string): ContextMenuItem | undefined {
    return this.findItem(this.items, option);
  }

  select(option: string): void {
    this.getItemByOption(option)?.action?.();
  }

  toJSON(): ContextMenuAttributes {
    stamp(this.items);
    return super.toJSON();
  }
}
