export { ChipComponent } from './ChipComponent';
export { ChipListComponent } from './ChipListComponent';
export { ChipModel } from './ChipModel';
