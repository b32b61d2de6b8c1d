export { SearchComponent } from './SearchComponent';
export { SearchInputModel } from './SearchInputModel';
