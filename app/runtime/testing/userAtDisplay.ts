import { execFile } from 'node:child_process';
import { promisify } from 'node:util';
import { XConnection } from '../chromium/windows/x11/XConnection';

/** Somebody in front of an X display, with eyes, a mouse and a keyboard (xdotool). */
export async function userAtDisplay(display: string) {
  const x = await XConnection.open(display);
  const env = { ...process.env, DISPLAY: display };
  const titlesIn = async (list: '_NET_CLIENT_LIST' | '_NET_CLIENT_LIST_STACKING') => {
    const ids = await x.numbers(x.root, list);
    return Promise.all(ids.map(async (id) => String(await x.property(id, '_NET_WM_NAME'))));
  };
  return {
    x,
    /** Commands of xdotool, such as "mousemove 10 20 click 1". */
    does: (commands: string) => promisify(execFile)('xdotool', commands.split(' '), { env }),
    /** As "#rrggbb". */
    async colorAt(left: number, top: number): Promise<string> {
      const { data } = await x.picture(x.root, { x: left, y: top, width: 1, height: 1 });
      return `#${data.toString('hex', 0, 3)}`;
    },
    /** The titles in the task bar, oldest first. */
    windowTitles: () => titlesIn('_NET_CLIENT_LIST'),
    /** The titles of the windows as they lie on each other. */
    titlesFromBelow: () => titlesIn('_NET_CLIENT_LIST_STACKING'),
    leave: () => x.close(),
  };
}

export type UserAtDisplay = Awaited<ReturnType<typeof userAtDisplay>>;
