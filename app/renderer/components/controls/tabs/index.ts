export { TabsComponent } from './TabsComponent';
export { type TabIcon, type TabItem, TabsModel } from './TabsModel';
