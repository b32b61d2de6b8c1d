import '../common/look';
import { renderSmallPage } from '../kit';
import { SplashView } from './SplashView';

renderSmallPage(SplashView);
