export { type Row, RowWindow } from './RowWindow';
