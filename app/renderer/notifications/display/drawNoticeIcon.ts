import { decodeBeside, isVast } from '../../core/pictures';

const SIDE = 96;
/** The news matters more than its picture. */
const PATIENCE_MS = 1000;

async function decode(picture: HTMLImageElement) {
  if (isVast(picture)) throw new Error('No client would show it');
  return decodeBeside(picture, await (await fetch(picture.src)).blob());
}

function loadPicture(address: string): ReturnType<typeof decode> {
  return new Promise((resolve, reject) => {
    const picture = Object.assign(new Image(), { crossOrigin: 'anonymous', src: address });
    picture.onload = () => decode(picture).then(resolve, reject);
    picture.onerror = reject;
    setTimeout(reject, PATIENCE_MS);
  });
}

/** An avatar of any format as a round PNG in base 64; nothing when it is missing or slow. */
export async function drawNoticeIcon(address: string | undefined): Promise<string | undefined> {
  const picture = address && (await loadPicture(address).catch(() => undefined));
  if (!picture) return undefined;
  const canvas = Object.assign(document.createElement('canvas'), { width: SIDE, height: SIDE });
  const context = canvas.getContext('2d');
  if (!context) return undefined;
  const scale = SIDE / Math.min(picture.width, picture.height);
  const [width, height] = [picture.width * scale, picture.height * scale];
  context.arc(SIDE / 2, SIDE / 2, SIDE / 2, 0, 2 * Math.PI);
  context.clip();
  context.drawImage(picture, (SIDE - width) / 2, (SIDE - height) / 2, width, height);
  return canvas.toDataURL('image/png').split(',')[1];
}
