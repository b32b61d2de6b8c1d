/*
 * Starts the dialog's bridge, for which pageRuntime must already be global.
 */
import type { PageRuntime } from '../runtime/api/page';
import { startDialogBridge } from './smallPageBridges';

declare const pageRuntime: PageRuntime;

startDialogBridge(pageRuntime);
