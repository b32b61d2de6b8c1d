export { TabsComponent } from './TabsComponent';
export { type TabIcon, TabsModel } from './TabsModel';
