export { CheckboxComponent } from './CheckboxComponent';
export { CheckboxInputModel } from './CheckboxInputModel';
export { CheckboxListComponent } from './CheckboxListComponent';
export { type CheckboxListItem, CheckboxListModel } from './CheckboxListModel';
