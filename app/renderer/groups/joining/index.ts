/*
 * Wraps the modal in lazyPopup, with its module loaded by a dynamic import.
 */
import { lazyPopup } from '../../components/popup';
import type { JoinOptions } from './JoinGroupModalView';

export const JoinGroupModalView = lazyPopup<JoinOptions>(
  async () => (await import('./JoinGroupModalView')).JoinGroupModalView,
);
