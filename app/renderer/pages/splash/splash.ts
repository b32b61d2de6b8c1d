import '../common/look';
import './splash.css';
import { startSplashPage } from './startSplashPage';

startSplashPage();
