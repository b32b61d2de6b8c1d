import { readlinkSync } from 'node:fs';
import { connect } from 'node:net';
import { join } from 'node:path';

/**
 * Hands a command line to the browser that runs on `folder`, as a second start of it would, without the cost of one.
 * The browser does not promise this form of message.
 */
export function handOverCommandLine(folder: string, args: string[]): Promise<void> {
  return new Promise((resolve, reject) => {
    // The link's own path may be longer than a socket's name can be.
    const socket = connect(readlinkSync(join(folder, 'SingletonSocket')));
    socket.end(['START', '/', 'chromium', ...args].join('\0'));
    socket.on('data', (answer) => String(answer) === 'ACK' && resolve());
    socket.on('error', reject).on('close', () => reject(new Error('Chromium refused to open a window')));
  });
}
