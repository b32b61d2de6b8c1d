import '../../../ui/theme';
import './smallWindow.css';
