export { SelectComponent } from './SelectComponent';
export { SelectInputModel } from './SelectInputModel';
