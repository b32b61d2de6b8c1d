// The runtime fills this page: see app/runtime/chromium/desktop/dialogs.
import '../../../ui/theme';
import '../../components/kit/frames/Modal.css';
import './dialog.css';
