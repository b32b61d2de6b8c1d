export { RadioComponent } from './RadioComponent';
export { RadioInputModel } from './RadioInputModel';
