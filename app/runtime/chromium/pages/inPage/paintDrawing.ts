/**
 * Answers a drawing (SVG) of the same size that holds nothing but the picture of this one: no rule, animation or size has a
 * way into the page that gets it.
 */
export async function paintDrawing(address: string, wantedSide?: number): Promise<string> {
  // Not fetched: that would go by way of another process.
  const bytes = Uint8Array.from(atob(address.slice(address.indexOf(',') + 1)), (letter) => letter.charCodeAt(0));
  const text = new TextDecoder().decode(bytes);
  const root = new DOMParser().parseFromString(text, 'image/svg+xml').documentElement;
  const animations = root.querySelectorAll('animate, set');

  /** In a hidden page nothing moves, and what fades in would never be seen: shows it as it is soon after its beginning. */
  function moveOn(): string {
    for (const animation of animations) {
      const [name, begin, to, values] = ['attributeName', 'begin', 'to', 'values'].map((key) =>
        animation.getAttribute(key),
      );
      const steps = values?.split(';') ?? [];
      const value = to ?? steps[Math.floor(steps.length / 2)];
      if (!name || !value || !(Number.parseFloat(begin ?? '0') < 1)) continue;
      animation.parentElement?.setAttribute(name, value);
      animation.remove();
    }
    const style = document.createElementNS('http://www.w3.org/2000/svg', 'style');
    // Also in the midst of what takes one, two or three seconds and begins anew.
    style.textContent = '* { animation-delay: -1.4s !important }';
    root.append(style);
    return `data:image/svg+xml,${encodeURIComponent(new XMLSerializer().serializeToString(root))}`;
  }

  const isMoving = animations.length > 0 || text.includes('@keyframes');
  const picture = Object.assign(new Image(), { src: isMoving ? moveOn() : address });
  await picture.decode();

  const { naturalWidth: width, naturalHeight: height } = picture;
  const longSide = Math.max(width, height);
  const hasSide = (name: string) => /^[^%]+$/.test(root.getAttribute(name) ?? '');
  // Such a drawing fills whatever place it gets.
  const isOfAnySize = root.hasAttribute('viewBox') && !hasSide('width') && !hasSide('height');
  // The making of a larger picture takes longer than all the rest.
  const usualSide = isOfAnySize ? 512 : Math.min(1024, Math.max(256, longSide * devicePixelRatio));
  const shownSide = wantedSide ?? usualSide;
  const canvas = document.createElement('canvas');
  canvas.width = Math.ceil((width * shownSide) / longSide);
  canvas.height = Math.ceil((height * shownSide) / longSide);
  canvas.getContext('2d', { willReadFrequently: true })?.drawImage(picture, 0, 0, canvas.width, canvas.height);

  const size = `width="${width}" height="${height}"`;
  const content = `<image ${size} preserveAspectRatio="none" href="${canvas.toDataURL()}"/>`;
  const frame = `viewBox="0 0 ${width} ${height}" ${isOfAnySize ? '' : size}`;
  return `<svg xmlns="http://www.w3.org/2000/svg" ${frame}>${content}</svg>`;
}
