/*
 * Starts the messenger's bridge on the global pageRuntime, which must exist by then.
 */
import type { PageRuntime } from '../runtime/api/page';
import { startMainBridge } from './startMainBridge';

declare const pageRuntime: PageRuntime;

startMainBridge(pageRuntime);
