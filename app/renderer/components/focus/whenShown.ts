/**
 * Runs the callback once the element is laid out in the page, and returns the way to call it off.
 * A view renders before its owner appends it, so it cannot measure or focus right away.
 */
export function whenShown(element: Element, callback: () => void): () => void {
  if (element.checkVisibility()) {
    callback();
    return () => {};
  }

  let isWaiting = true;
  const observer = new ResizeObserver(check);
  function cancel() {
    isWaiting = false;
    observer.disconnect();
  }
  function check() {
    if (!isWaiting || !element.checkVisibility()) return;
    cancel();
    callback();
  }

  // Most owners append within the same turn: don't make them wait for a frame.
  queueMicrotask(check);
  observer.observe(element);
  return cancel;
}
