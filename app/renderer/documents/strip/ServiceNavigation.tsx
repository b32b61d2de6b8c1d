/*
 * Offers Back and Reload for the service in front. Both the buttons' state and their actions come
 * from the navigation store, which is subscribed to the named service for as long as this
 * component shows it. The name passes through to each action, so a click reaches the service it
 * was drawn for.
 */
import { useEffect } from 'react';
import { useStore } from '../../../shared/stores';
import { ButtonGroup, IconButton } from '../../components/kit/basics';
import { Icon } from '../../components/kit/icons';
import styles from './SuperAppTab.module.css';
import { serviceStripTexts } from './serviceStripTexts';
import { superAppNavigationStore } from './superAppNavigationStore';

/** Back and reload for the view of the shown service. */
export function ServiceNavigation({ name }: { name: string }) {
  const { t } = serviceStripTexts();
  // Selects the whole store, as nearly everything in it is used here. Any change to it may
  // therefore draw the buttons again.
  const { canGoBack, isLoading, goBack, reload, subscribeToService } = useStore(superAppNavigationStore, (all) => all);
  // The function that `subscribeToService` returns is the effect's cleanup. On a change of name
  // React runs it before subscribing to the next service, so the two subscriptions don't overlap.
  useEffect(() => subscribeToService(name), [subscribeToService, name]);

  // Loading disables both buttons, which keeps a second click from sending another command while
  // the first is under way. Back also needs a page to return to, and Reload shows the progress.
  return (
    <ButtonGroup className={styles.navigation} buttonClassName={styles.button} iconSize={20} aria-label={name}>
      <IconButton
        aria-label={t('back')}
        title={t('back')}
        disabled={!canGoBack || isLoading}
        onClick={() => goBack(name)}
      >
        <Icon.ArrowLeft />
      </IconButton>
      <IconButton
        aria-label={t('reload')}
        title={t('reload')}
        disabled={isLoading}
        isLoading={isLoading}
        onClick={() => reload(name)}
      >
        <Icon.ArrowCircled />
      </IconButton>
    </ButtonGroup>
  );
}
