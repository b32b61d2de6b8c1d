/*
 * Draws an arrow button that hands its message id to onGoToMessage. The message context supplies
 * that handler and also decides whether the button is there at all.
 */
import { GO_TO_DIRECTION } from '../../../components/kit/icons';
import { GoToButton } from '../../../components/kit/lists';
import { useMessageContext } from '../../entities/MessageContext';
import styles from './fragments.module.css';

export function MessageFragmentGoToMessage({ messageId }: { messageId: string }) {
  const { isGoToMessageVisible, onGoToMessage } = useMessageContext();
  if (!isGoToMessageVisible) return null;
  return (
    <GoToButton className={styles.goTo} direction={GO_TO_DIRECTION.RIGHT} onClick={() => onGoToMessage(messageId)} />
  );
}
