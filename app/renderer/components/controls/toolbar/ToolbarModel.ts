/*
 * Holds the actions and the selected entries of a toolbar, and leaves wording and resetting to
 * callbacks from its owner.
 */
import type Backbone from 'backbone';
import { Attribute } from '../../../core/mvc';
import type { ContextMenuItem } from '../../context-menu';
import { ControlModel } from '../../view';

interface ToolbarAttributes {
  items: ContextMenuItem[];
  selectedCollection: Backbone.Collection;
  resetSelected(): unknown;
  /** The noun for that many entries, without the number. */
  getPluralValue(count: number): string;
}

export class ToolbarModel extends ControlModel<ToolbarAttributes> {
  @Attribute items!: ContextMenuItem[];
  @Attribute selectedCollection!: Backbone.Collection;

  getValueByCount(count: number): string {
    return `${count} ${this.get('getPluralValue')(count)}`;
  }

  /**
   * The collection is not touched here: the owner's callback decides what a reset means, and the
   * toolbar follows through the collection's events.
   */
  handleResetCollection(): void {
    this.get('resetSelected')();
  }
}
