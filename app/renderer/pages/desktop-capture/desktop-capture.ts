/*
 * Loads the styles, then starts the picker without waiting for its promise.
 */
import '../common/look';
import './desktop-capture.css';
import { startDesktopCapturePage } from './startDesktopCapturePage';

void startDesktopCapturePage();
