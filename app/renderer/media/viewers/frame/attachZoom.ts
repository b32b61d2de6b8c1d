import Panzoom from '@panzoom/panzoom';

const MIN_SCALE = 1;
const MAX_SCALE = 5;
const STEP = 0.3;

export interface Zoom {
  zoomIn(): void;
  zoomOut(): void;
  destroy(): void;
}

/**
 * Lets the wheel zoom `frame` within its parent, and the pointer drag it. With `isContained` it always covers the
 * parent, which it must fill. It carries "data-zoomed" while it is enlarged.
 */
export function attachZoom(frame: HTMLElement, { isContained }: { isContained: boolean }): Zoom {
  const panzoom = Panzoom(frame, {
    minScale: MIN_SCALE,
    maxScale: MAX_SCALE,
    step: STEP,
    cursor: '',
    ...(isContained && { contain: 'outside' }),
  });
  const listeners = new AbortController();
  const { signal } = listeners;
  const markZoom = () => frame.toggleAttribute('data-zoomed', panzoom.getScale() > MIN_SCALE + 0.001);
  frame.addEventListener('panzoomchange', markZoom, { signal });
  frame.parentElement?.addEventListener('wheel', (event) => panzoom.zoomWithWheel(event), { signal, passive: false });

  return {
    zoomIn: () => void panzoom.zoomIn(),
    zoomOut: () => void panzoom.zoomOut(),
    destroy() {
      listeners.abort();
      panzoom.destroy();
    },
  };
}
