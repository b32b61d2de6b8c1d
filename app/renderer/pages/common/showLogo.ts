/*
 * Writes the logo's markup into `.product__logo`, and throws where the page has no such element.
 */
import { logo } from '../../../ui/icon/maps/logo';
import { find } from './dom';
import './product.css';

export function showLogo(): void {
  find('.product__logo').innerHTML = logo.logo({});
}
