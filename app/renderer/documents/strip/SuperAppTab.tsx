import { useEffect } from 'react';
import { useStore } from '../../../shared/stores';
import { useSystemFeatures } from '../../connection/system';
import { OMBRA_MODULES } from '../../core/consts';
import { useDocumentSettings } from '../settings/useDocumentSettings';
import { SelectSuperAppServiceButton } from './SelectSuperAppServiceButton';
import { ServiceNavigation } from './ServiceNavigation';
import styles from './SuperAppTab.module.css';
import { stripDictionary } from './stripDictionary';
import { superAppStore } from './superAppStore';

/** A service's view would cover the title bar's menus. Opened by keyboard, they get a click too. */
function beginWithMessenger(): () => void {
  const { setActiveDefaultService } = superAppStore.getState();
  function returnForMenu({ target }: MouseEvent): void {
    if (target instanceof Element && target.closest('.title-bar__menu')) setActiveDefaultService();
  }
  setActiveDefaultService();
  document.addEventListener('click', returnForMenu, true);
  return () => document.removeEventListener('click', returnForMenu, true);
}

/** The strip of the suite's modules. It only chooses: the host lays the chosen one over the window. */
export function SuperAppTab() {
  const { isDocumentsEnabled } = useSystemFeatures();
  const { availableServices } = useDocumentSettings({ enabled: isDocumentsEnabled });
  const activeName = useStore(superAppStore, ({ activeService }) => activeService.name);
  useEffect(beginWithMessenger, []);

  if (availableServices.length === 0) return null;
  return (
    <aside className={styles.strip} aria-label={stripDictionary().t('services')}>
      <div className={styles.services}>
        {availableServices.map(({ Name, Url, Icon }) => (
          <SelectSuperAppServiceButton key={Name} name={Name} url={Url} iconSource={Icon} />
        ))}
      </div>
      {activeName !== OMBRA_MODULES.CORDO && <ServiceNavigation name={activeName} />}
    </aside>
  );
}
