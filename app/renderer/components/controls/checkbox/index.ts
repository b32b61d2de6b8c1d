export { CheckboxComponent } from './CheckboxComponent';
export { CheckboxInputModel } from './CheckboxInputModel';
export { CheckboxListComponent } from './CheckboxListComponent';
export { CheckboxListModel } from './CheckboxListModel';
