/*
 * Loads the styles of the browser panel and starts it.
 */
import '../common/look';
import './browser-panel.css';
import { startBrowserPanelPage } from './startBrowserPanelPage';

startBrowserPanelPage();
