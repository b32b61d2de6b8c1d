export { IconRegistry, SafeMarkup } from './IconRegistry';
export { type IconNamespace, iconList } from './iconList';
export { iconServiceProvider } from './iconServiceProvider';
export type { IconContext, IconMap, IconOptions, IconRecord, IconTemplate } from './iconTypes';
