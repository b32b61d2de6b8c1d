import { styledElement } from '../styledElement';
import styles from './dialog.module.css';

export const DialogWrapper = Object.assign(styledElement('section', styles.wrapper), {
  Header: styledElement('div', styles.header),
  Body: styledElement('div', styles.body),
  Footer: styledElement('div', styles.footer),
});
