export { FieldComponent } from './FieldComponent';
export { FieldModel } from './FieldModel';
