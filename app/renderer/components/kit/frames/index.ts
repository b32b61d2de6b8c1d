export { DialogDrawer } from './DialogDrawer';
export { DialogWrapper } from './DialogWrapper';
export { Modal } from './Modal';
export { Tabs } from './Tabs';
export { useTabs } from './useTabs';
