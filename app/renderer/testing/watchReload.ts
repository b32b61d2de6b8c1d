import { type MockInstance, onTestFinished, vi } from 'vitest';
import { pageAddress } from '../core/navigation';

/** The page's reload, which would end the run: the page only hears that it is left. */
export function watchReload(): MockInstance<() => void> {
  const leave = () => void dispatchEvent(new PageTransitionEvent('pagehide'));
  const reload = vi.spyOn(pageAddress, 'reload').mockImplementation(leave);
  onTestFinished(() => reload.mockRestore());
  return reload;
}
