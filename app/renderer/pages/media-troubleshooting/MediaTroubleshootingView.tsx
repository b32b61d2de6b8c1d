/*
 * Shows the troubleshooting window: translated texts, the permission rows and a warning that can
 * link to help. The texts are null at the first rendering and appear once the translation hooks
 * have asked the host.
 */
import { useEffect } from 'react';
import { buildSettings } from '../../../shared/buildSettings';
import { mainProcessTranslationService } from '../kit';
import { CloseButton } from './CloseButton';
import { CameraTroubleIcon } from './icons';
import { PermissionRows } from './PermissionRows';

/** Parts at it and keeps it: every second part is the name. */
const PRODUCT_NAME = /(Nerlo-Cordo)/;

export function MediaTroubleshootingView() {
  const windowTitle = mainProcessTranslationService.getTranslation('media-troubleshooting-window-title');
  const title = mainProcessTranslationService.getTranslation('media-troubleshooting-title');
  const warning = mainProcessTranslationService.getTranslation('media-troubleshooting-warning');

  useEffect(() => {
    // Until the translation is there, the document keeps the title it has.
    if (windowTitle) document.title = windowTitle;
  }, [windowTitle]);

  useEffect(() => {
    // Kept in a constant, because the cleanup has to pass the very same function to take it off.
    const closeOnEscape = ({ key }: KeyboardEvent) => key === 'Escape' && window.close();
    addEventListener('keydown', closeOnEscape);
    return () => removeEventListener('keydown', closeOnEscape);
  }, []);

  // A warning with one name in it splits into three parts, of which index 1 gets the span; without
  // the name there is one part, plain text at index 0. An empty help address becomes undefined,
  // which leaves out `href`, so the anchor is then no link.
  return (
    <>
      <CloseButton className="small-window__close" width={32} height={32} onClick={() => window.close()} />
      <div className="troubleshooting__picture">
        <CameraTroubleIcon />
      </div>
      <h1 className="small-window__title">{title}</h1>
      <PermissionRows />
      <a className="troubleshooting__warning" href={buildSettings.mediaHelpUrl || undefined} draggable={false}>
        {warning?.split(PRODUCT_NAME).map((part, index) =>
          index % 2 === 0 ? (
            part
          ) : (
            <span key={part} className="troubleshooting__name">
              {part}
            </span>
          ),
        )}
      </a>
    </>
  );
}
