import './listPreloaderItem.css';

/** The last row of a list while its next page loads; the list removes it again by its id. */
export { default as listPreloaderItemTemplate } from './listPreloaderItem.hbs';
