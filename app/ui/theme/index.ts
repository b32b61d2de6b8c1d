import './fonts.css';
import './theme.css';
import './base.css';
import './typography.css';
import './controls.css';
import './surfaces.css';
import './logoColors';
