/*
 * Hands the global pageRuntime, which must already exist, to the browser panel's bridge.
 */
import type { PageRuntime } from '../runtime/api/page';
import { startBrowserPanelBridge } from './smallPageBridges';

declare const pageRuntime: PageRuntime;

startBrowserPanelBridge(pageRuntime);
