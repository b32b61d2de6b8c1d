/*
 * Loads the styles, then renders the troubleshooting view into the page.
 */
import '../common/look';
import './media-troubleshooting.css';
import { renderSmallPage } from '../kit';
import { MediaTroubleshootingView } from './MediaTroubleshootingView';

renderSmallPage(MediaTroubleshootingView);
