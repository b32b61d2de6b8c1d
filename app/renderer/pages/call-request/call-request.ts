/*
 * Loads the styles first, then starts the call request page.
 */
import '../common/look';
import './call-request.css';
import { startCallRequestPage } from './startCallRequestPage';

startCallRequestPage();
