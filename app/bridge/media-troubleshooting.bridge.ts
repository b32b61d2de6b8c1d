/*
 * Starts the media troubleshooting bridge; pageRuntime must be a global by then.
 */
import type { PageRuntime } from '../runtime/api/page';
import { startMediaTroubleshootingBridge } from './smallPageBridges';

declare const pageRuntime: PageRuntime;

startMediaTroubleshootingBridge(pageRuntime);
