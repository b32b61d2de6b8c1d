export { ToolbarComponent } from './ToolbarComponent';
export { ToolbarModel } from './ToolbarModel';
