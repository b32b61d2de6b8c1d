import type { ReactElement } from 'react';
import { createSelectorsModule, createStoreModule } from '../../../shared/stores';
import { type ComponentSubview, createSubviewPortal } from './createSubviewPortal';

interface SubviewState {
  /** In the order in which they were added. */
  subviews: ReadonlyMap<string, ReactElement>;
  addSubview<Props extends object>(subview: ComponentSubview<Props>): string;
  removeSubview(key: string): void;
}

/** Every component island of the page. An island renders until its owner removes it. */
export const SubviewStore = createSelectorsModule(
  createStoreModule<SubviewState>(
    (set, get) => ({
      subviews: new Map(),
      addSubview(subview) {
        const key = crypto.randomUUID();
        set({ subviews: new Map(get().subviews).set(key, createSubviewPortal(subview)) });
        return key;
      },
      removeSubview(key) {
        const subviews = new Map(get().subviews);
        if (subviews.delete(key)) set({ subviews });
      },
    }),
    { name: 'SubviewStore' },
  ),
);

export function addComponentSubview<Props extends object>(subview: ComponentSubview<Props>): string {
  return SubviewStore.getState().addSubview(subview);
}

export function removeComponentSubview(key: string): void {
  SubviewStore.getState().removeSubview(key);
}
