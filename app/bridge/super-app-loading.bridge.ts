/*
 * Starts the super app loading bridge on the already global pageRuntime.
 */
import type { PageRuntime } from '../runtime/api/page';
import { startSuperAppLoadingBridge } from './smallPageBridges';

declare const pageRuntime: PageRuntime;

startSuperAppLoadingBridge(pageRuntime);
