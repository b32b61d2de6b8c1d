export { DialogDrawer } from './DialogDrawer';
export { DialogWrapper } from './DialogWrapper';
export { Modal, type ModalProps } from './Modal';
export { Tabs } from './Tabs';
export { useTabs } from './useTabs';
