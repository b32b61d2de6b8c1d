export { SelectComponent } from './SelectComponent';
export { SelectInputModel } from './SelectInputModel';
export { SelectPanelComponent } from './SelectPanelComponent';
