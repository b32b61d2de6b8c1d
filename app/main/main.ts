import { dirname } from 'node:path';
import { fileURLToPath } from 'node:url';
import { createChromiumRuntime } from '../runtime/chromium';
import { runHostProcess } from './runHostProcess';
import { TYPES } from './shell/container';
import { Supervision } from './supervision';

const tell = (message: string) => void (process.connected && process.send?.(message));

void runHostProcess(createChromiumRuntime({ appFolder: dirname(fileURLToPath(import.meta.url)) }));
