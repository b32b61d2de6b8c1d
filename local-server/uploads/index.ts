import type { Area } from '../core';
import { troublesOf, type UploadMishap } from './troubles';
import { uploadRoutes } from './uploadRoutes';

/** Resumable uploads by the tus protocol. A finished one is a stored file like any other. */
export const uploads = {
  routes: uploadRoutes,
  knobs: (state) => ({
    /** Befalls the next request that brings more than `afterBytes`. The server keeps that many. */
    spoilNextUpload(mishap: UploadMishap): void {
      troublesOf(state).planned.push(mishap);
    },
    /** Without a rate, uploads run at full speed again. */
    slowUploads(bytesPerSecond?: number): void {
      troublesOf(state).bytesPerSecond = bytesPerSecond;
    },
  }),
} satisfies Area;
