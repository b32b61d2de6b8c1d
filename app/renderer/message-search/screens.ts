import './messageSearch.css';

export { MessageSearchField } from './filters/MessageSearchField';
export { SearchPanel } from './SearchPanel';
