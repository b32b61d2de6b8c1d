/**
 * Runs, as source, in the page's own world of every frame. It replaces the three calls that would otherwise bring the
 * browser's own windows forward, and passes each wish to the agent as an event: a page gains no power by raising one.
 */
export function installShims(eventName: string, sharesOnlyByGrant: boolean): void {
  const wish = (...detail: string[]) => dispatchEvent(new CustomEvent(eventName, { detail: JSON.stringify(detail) }));

  const openInPlace = window.open.bind(window);
  window.open = (url, target, features) => {
    const staysHere = ['_self', '_top', '_parent'].includes(target ?? '') || (target && target in window.frames);
    if (staysHere) return openInPlace(url, target, features);
    wish('newWindow', new URL(url || 'about:blank', document.baseURI).href);
    return null;
  };
  window.close = () => void wish('close');

  if (!sharesOnlyByGrant || typeof MediaDevices === 'undefined') return;
  const { getDisplayMedia } = MediaDevices.prototype;
  const grant = () =>
    new Promise<string>((resolve) => {
      addEventListener(`${eventName}-grant`, (event) => resolve((event as CustomEvent).detail), { once: true });
      wish('shareScreen');
    });
  MediaDevices.prototype.getDisplayMedia = async function (options) {
    const granted = window === window.top && JSON.parse(await grant());
    if (!granted) throw new DOMException('Permission denied', 'NotAllowedError');
    try {
      return await getDisplayMedia.call(this, { ...options, ...granted, audio: granted.audio && options?.audio });
    } finally {
      wish('shareScreenAnswered');
    }
  };
}
