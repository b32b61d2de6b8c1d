import '../common/look';
import './about.css';
import { closeOnClickOrEscape, find, nameGlyphButtons } from '../common/dom';
import { showLogo } from '../common/showLogo';

showLogo();
nameGlyphButtons();
closeOnClickOrEscape(find('.small-window__close'));
