export { type Order, type Row, RowWindow } from './RowWindow';
