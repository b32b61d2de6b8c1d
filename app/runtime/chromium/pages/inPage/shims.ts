/**
 * Runs, as source, in the page's own world of every frame. It replaces the calls that would otherwise bring the
 * browser's own windows forward, and passes each wish to the agent as an event: a page gains no power by raising one.
 */
export function installShims(eventName: string, sharesOnlyByGrant: boolean): void {
  const wish = (...detail: string[]) => dispatchEvent(new CustomEvent(eventName, { detail: JSON.stringify(detail) }));

  const isFrameOf = (parent: Window, name: string) => {
    try {
      const frame = parent[name as never] as Window;
      return frame.window === frame;
    } catch {
      // Another site's page tells only the names of its frames.
      return false;
    }
  };
  const hasFrame = (parent: Window, name: string): boolean =>
    isFrameOf(parent, name) ||
    Array.from({ length: parent.length }, (_, index) => parent[index] as Window).some((frame) => hasFrame(frame, name));
  const staysHere = (target: string) =>
    ['_self', '_top', '_parent'].includes(target) || hasFrame(window.top ?? window, target);

  const openInPlace = window.open.bind(window);
  window.open = (url, target, features) => {
    if (staysHere(target ?? '')) return openInPlace(url, target, features);
    wish('newWindow', new URL(url || 'about:blank', document.baseURI).href);
    return null;
  };
  window.close = () => void wish('close');

  /** Of a new window the host learns the address alone, and not what the form holds. */
  const keepHere = (form: Element, button?: Element | null) => {
    const method = button?.getAttribute('formmethod') ?? form.getAttribute('method');
    if (method?.toLowerCase() !== 'post') return;
    const keep = (element: Element, name: string) => {
      const target = element.getAttribute(name);
      if (target && !staysHere(target)) element.setAttribute(name, '_self');
    };
    keep(form, 'target');
    if (button) keep(button, 'formtarget');
  };
  addEventListener('submit', ({ target, submitter }) => keepHere(target as Element, submitter));
  const { submit } = HTMLFormElement.prototype;
  HTMLFormElement.prototype.submit = function () {
    keepHere(this);
    submit.call(this);
  };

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
