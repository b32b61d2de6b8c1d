import '../common/look';
import './media-troubleshooting.css';
import { startMediaTroubleshootingPage } from './startMediaTroubleshootingPage';

startMediaTroubleshootingPage();
