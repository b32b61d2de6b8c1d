/*
 * Starts the desktop capture bridge on a pageRuntime that is already global.
 */
import type { PageRuntime } from '../runtime/api/page';
import { startDesktopCaptureBridge } from './smallPageBridges';

declare const pageRuntime: PageRuntime;

startDesktopCaptureBridge(pageRuntime);
