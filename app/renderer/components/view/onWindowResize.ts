import { throttle } from 'underscore';

const RESIZE_THROTTLE_MS = 300;

/** For floating views that place themselves again. The returned function also drops a run that is still due. */
export function onWindowResize(callback: () => void): () => void {
  const throttled = throttle(() => callback(), RESIZE_THROTTLE_MS);
  window.addEventListener('resize', throttled);
  return () => {
    window.removeEventListener('resize', throttled);
    throttled.cancel();
  };
}
