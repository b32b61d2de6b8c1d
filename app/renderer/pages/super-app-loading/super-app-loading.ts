import '../common/look';
import './super-app-loading.css';
