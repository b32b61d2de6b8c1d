import { useEffect, useState } from 'react';
import { log } from '../../core/logging';
import type { MessageListProps } from './useMessageList';

let loaded: typeof import('./MessageList') | undefined;

/** The list, loaded at its first use. Not by `lazy`: what has suspended is held back for some 300 ms. */
export function MessageListOnDemand(props: MessageListProps) {
  const [module, setModule] = useState(loaded);
  useEffect(() => {
    import('./MessageList').then(
      (found) => {
        loaded = found;
        setModule(found);
      },
      (error) => log.error('The message list could not be loaded', error),
    );
  }, []);
  return module ? <module.MessageList {...props} /> : null;
}
