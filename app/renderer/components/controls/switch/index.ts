export { SwitchComponent } from './SwitchComponent';
export { SwitchInputModel } from './SwitchInputModel';
