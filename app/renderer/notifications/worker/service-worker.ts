/*
 * Starts the service worker by handing its global to `serveWorker`.
 */
import { serveWorker, type WorkerScope } from './serveWorker';

serveWorker(self as unknown as WorkerScope);
