/*
 * Fills the about window with the logo, names its glyph buttons and sets up its closing.
 */
import '../common/look';
import '../common/product.css';
import './about.css';
import { logo } from '../../../ui/icon/maps/logo';
import { closeOnClickOrEscape, find, nameGlyphButtons } from '../common/dom';

find('.product__logo').innerHTML = logo.logo({});
nameGlyphButtons();
closeOnClickOrEscape(find('.small-window__close'));
