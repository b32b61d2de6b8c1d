export { ChipListComponent } from './ChipListComponent';
export { ChipModel } from './ChipModel';
