/*
 * Starts the call request bridge; the global pageRuntime must exist before.
 */
import type { PageRuntime } from '../runtime/api/page';
import { startCallRequestBridge } from './smallPageBridges';

declare const pageRuntime: PageRuntime;

startCallRequestBridge(pageRuntime);
