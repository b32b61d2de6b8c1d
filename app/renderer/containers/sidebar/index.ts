export { SidebarButton } from './SidebarButton';
export { SidebarMenuView } from './SidebarMenuView';
export { sidebarStore } from './sidebarStore';
