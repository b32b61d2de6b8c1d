import { type MockInstance, onTestFinished, vi } from 'vitest';
import { pageAddress } from '../core/navigation';

/** The page's reload, which would end the run. */
export function watchReload(): MockInstance<() => void> {
  const reload = vi.spyOn(pageAddress, 'reload').mockImplementation(() => {});
  onTestFinished(() => reload.mockRestore());
  return reload;
}
