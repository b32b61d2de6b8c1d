/*
 * Starts the splash bridge; the global pageRuntime must exist before.
 */
import type { PageRuntime } from '../runtime/api/page';
import { startSplashBridge } from './smallPageBridges';

declare const pageRuntime: PageRuntime;

startSplashBridge(pageRuntime);
