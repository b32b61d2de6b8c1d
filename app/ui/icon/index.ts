import './icons.css';
import './iconMotion.css';
import './iconSizes.css';

export { IconRegistry, SafeMarkup } from './IconRegistry';
export { type IconNamespace, iconList } from './iconList';
export { iconServiceProvider } from './iconServiceProvider';
export type { IconContext, IconMap, IconRecord } from './iconTypes';
