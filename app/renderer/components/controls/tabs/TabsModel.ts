import { Attribute, Model } from '../../../core/mvc';
import { ControlModel } from '../../view';

export interface TabIcon {
  namespace: string;
  name: string;
  class?: string;
  modification?: string;
}

export interface TabItem {
  key: string;
  title?: string;
  /** The name for screen readers of a tab that shows only an icon or a count. */
  label?: string;
  icon?: TabIcon;
  activeIcon?: TabIcon;
  isAllowed?: boolean;
}

interface TabsAttributes {
  items: TabItem[];
  activeKey?: string;
  fontSize?: string;
  withUnderline?: boolean;
  onSelect?(key: string): unknown;
}

@Model({ defaults: { items: [], withUnderline: false } })
export class TabsModel extends ControlModel<TabsAttributes> {
  @Attribute items!: TabItem[];
  @Attribute activeKey!: string;

  select(activeKey: string): void {
    this.get('onSelect')?.(activeKey);
  }
}
