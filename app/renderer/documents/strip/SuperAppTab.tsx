import { useQuery } from '@tanstack/react-query';
import { type ComponentType, useEffect } from 'react';
import { IpcConferenceEvent } from '../../../shared/channels/names';
import { useStore } from '../../../shared/stores';
import { systemFeatureQueries, useSystemFeatures } from '../../connection/system';
import { attention } from '../../core/attention';
import { channel } from '../../core/bus';
import { OMBRA_MODULES } from '../../core/consts';
import { listenToHost } from '../../core/host';
import { CLIENT_ACTION, CLIENT_MESSAGE, type ClientMessage } from '../../notifications';
import { useDocumentSettings } from '../settings/useDocumentSettings';
import { SelectSuperAppServiceButton } from './SelectSuperAppServiceButton';
import { ServiceNavigation } from './ServiceNavigation';
import styles from './SuperAppTab.module.css';
import { serviceStripTexts } from './serviceStripTexts';
import { superAppStore } from './superAppStore';
import { useServiceInFront } from './useServiceInFront';

/**
 * A service's view would cover what the user has just asked for: the title bar's menus (which get a click also when opened
 * by keyboard), the chat of a clicked notice, and an answered call.
 */
function beginWithMessenger(): () => void {
  const { activeService, setActiveDefaultService } = superAppStore.getState();
  function returnForMenu({ target }: MouseEvent): void {
    if (target instanceof Element && target.closest('.title-bar__menu')) setActiveDefaultService();
  }
  function returnForNotice({ action }: ClientMessage): void {
    if (action !== CLIENT_ACTION.CALL_CANCEL) setActiveDefaultService();
  }
  // A choice brings up a window that was put away, and after a start at log-in nobody has made one.
  if (activeService.name !== OMBRA_MODULES.CORDO) setActiveDefaultService();
  attention.events.on('uncover', setActiveDefaultService);
  document.addEventListener('click', returnForMenu, true);
  channel('sw-channel').on(CLIENT_MESSAGE, returnForNotice);
  const stopHearingAnswers = listenToHost(IpcConferenceEvent.answerVoice, setActiveDefaultService);
  return () => {
    attention.events.off('uncover', setActiveDefaultService);
    document.removeEventListener('click', returnForMenu, true);
    channel('sw-channel').off(CLIENT_MESSAGE, returnForNotice);
    stopHearingAnswers();
  };
}

interface SuperAppTabProps {
  /** The call's own tools lie under a service. */
  CallTools?: ComponentType;
  /** What a service lies over. */
  covered?: HTMLElement;
  /** The server has told whether there is a strip. */
  onTold?(hasStrip: boolean): void;
}

/** The strip of the suite's modules. It only chooses: the host lays the chosen one over the window. */
export function SuperAppTab({ CallTools, covered, onTold }: SuperAppTabProps) {
  const { isDocumentsEnabled } = useSystemFeatures();
  const { isSuccess: hasFeatures } = useQuery(systemFeatureQueries.featuresQuery());
  const { availableServices, isSuccess, isError } = useDocumentSettings({ enabled: isDocumentsEnabled });
  const activeName = useStore(superAppStore, ({ activeService }) => activeService.name);
  const isCovered = activeName !== OMBRA_MODULES.CORDO;
  const strip = useServiceInFront(isCovered, covered);
  useEffect(beginWithMessenger, []);

  const hasStrip = availableServices.length > 0;
  const isTold = isSuccess || isError || (hasFeatures && !isDocumentsEnabled);
  useEffect(() => {
    if (isTold) onTold?.(hasStrip);
  }, [isTold, hasStrip, onTold]);

  if (!hasStrip) return null;
  return (
    <aside {...strip} className={styles.strip} aria-label={serviceStripTexts().t('services')}>
      <div className={styles.services}>
        {availableServices.map(({ Name, Url, Icon }) => (
          <SelectSuperAppServiceButton key={Name} name={Name} url={Url} iconSource={Icon} />
        ))}
      </div>
      {isCovered && CallTools && <CallTools />}
      {isCovered && <ServiceNavigation name={activeName} />}
    </aside>
  );
}
