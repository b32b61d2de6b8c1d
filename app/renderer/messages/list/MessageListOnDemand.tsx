import { useLoadedModule } from '../../components/islands';
import type { MessageListProps } from './useMessageList';

const loadList = () => import('./MessageList');

/** The list, loaded at its first use. */
export function MessageListOnDemand(props: MessageListProps) {
  const code = useLoadedModule(loadList, true);
  return code && <code.MessageList {...props} />;
}
