import type { Capture, CaptureSource, Image, Off, Rect, Size } from '../../../api';
import { APP_ORIGIN } from '../../../common/BaseApplication';
import { scaled } from '../../../common/geometry';
import { ignore } from '../../../common/promises';
import { imageOf, shrunkTo } from '../../pixels';
import type { XConnection } from './XConnection';
import type { XDesktop } from './XWindow';

/** The browser's own name for a lone screen. It shares the first source of this name without asking. */
const CHOSEN_NAME = 'Entire screen';
export const CAPTURE_SWITCH = `--auto-select-desktop-capture-source=${CHOSEN_NAME}`;

const NO_IMAGE: Image = { png: new Uint8Array() };

async function thumbnailOf(x: XConnection, window: number, area: Rect, size: Size): Promise<Image> {
  if (size.width < 1 || size.height < 1) return NO_IMAGE;
  const picture = await x.picture(window, area).catch(ignore);
  return picture ? imageOf(shrunkTo(picture, size)) : NO_IMAGE;
}

async function windowSource({ x, screenSize }: XDesktop, id: number, size: Size): Promise<CaptureSource[]> {
  const [[state], [type], name, oldName, bounds] = await Promise.all([
    x.numbers(id, 'WM_STATE'),
    x.numbers(id, '_NET_WM_WINDOW_TYPE'),
    x.property(id, '_NET_WM_NAME'),
    x.property(id, 'WM_NAME'),
    x.boundsOf(id).catch(ignore),
  ]);
  if (!bounds || state !== 1 || (type && type !== x.atoms._NET_WM_WINDOW_TYPE_NORMAL)) return [];
  // The server gives no picture of what lies beyond the screen.
  const left = Math.max(0, -bounds.x);
  const top = Math.max(0, -bounds.y);
  const width = Math.max(1, Math.min(bounds.width, screenSize.width - bounds.x) - left);
  const height = Math.max(1, Math.min(bounds.height, screenSize.height - bounds.y) - top);
  const thumbnail = await thumbnailOf(x, id, { x: left, y: top, width, height }, size);
  return [{ id: `window:${id}:0`, name: String(name.length > 0 ? name : oldName), displayId: '', thumbnail }];
}

export async function listSources(
  desktop: XDesktop,
  { types, thumbnailSize = { width: 150, height: 150 } }: Parameters<Capture['sources']>[0],
): Promise<CaptureSource[]> {
  const { x, scale, displays } = desktop;
  const screens = (types.includes('screen') ? displays : []).map(async ({ id, bounds }, index) => ({
    id: `screen:${index}:0`,
    name: displays.length > 1 ? `Screen ${index + 1}` : CHOSEN_NAME,
    displayId: String(id),
    thumbnail: await thumbnailOf(x, x.root, scaled(bounds, scale), thumbnailSize),
  }));
  const ids = types.includes('window') ? await x.numbers(x.root, '_NET_CLIENT_LIST') : [];
  const windows = ids.map((id) => windowSource(desktop, id, thumbnailSize));
  return (await Promise.all([...screens, ...windows])).flat();
}

/**
 * While a screen is shared, the browser shows a bar with the address of the page, which tells the user nothing. It
 * bears that sentence as its title, in whichever language; the application's own windows never name their whole origin.
 */
export function hideSharingBar(x: XConnection): void {
  x.on('property', async (window, atom) => {
    if (window !== x.root || atom !== x.atoms._NET_CLIENT_LIST) return;
    const newest = (await x.numbers(x.root, '_NET_CLIENT_LIST')).at(-1);
    if (newest && String(await x.property(newest, '_NET_WM_NAME')).includes(APP_ORIGIN)) x.withdraw(newest);
  });
}

/** A window bears the chosen name for the moment of the request. Fails for a window that is gone. */
export async function offerSource(x: XConnection, { id }: CaptureSource): Promise<Off> {
  const [kind, number] = id.split(':');
  if (kind !== 'window') return ignore;
  const window = Number(number);
  const { type, data } = await x.ask<{ type: number; data: Buffer }>(
    'GetProperty',
    0,
    window,
    x.atoms.WM_NAME,
    0,
    0,
    1024,
  );
  x.setProperty(window, 'WM_NAME', 'STRING', Buffer.from(CHOSEN_NAME));
  await x.ask('GetInputFocus');
  return () => x.tell('ChangeProperty', 0, window, x.atoms.WM_NAME, type || x.atoms.STRING, 8, data);
}
