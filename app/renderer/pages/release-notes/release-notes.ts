/*
 * Loads the styles and lets the button or Escape close the window.
 */
import '../common/look';
import './release-notes.css';
import { closeOnClickOrEscape, find } from '../common/dom';

closeOnClickOrEscape(find('#release-notes-button'));
