/*
 * Bundles the table, samples, routes and knobs for stored files into one area. The samples and
 * addFile both go through storeFile, so a sample and a test's own file are stored alike.
 */
import type { Area } from '../core';
import { type FileMishap, fileRoutes, plannedMishaps } from './fileRoutes';
import { sampleFiles } from './sampleFiles';
import { FILES_TABLE, type StoredFile, storeFile } from './storedFiles';

export const files = {
  tables: FILES_TABLE,
  samples(state) {
    for (const { name, content, contentType } of sampleFiles) storeFile(state, name, content, contentType);
  },
  routes: fileRoutes,
  knobs: (state) => ({
    /** Stores it as "webdav/files/ID". */
    addFile: (id: string, content: string | Uint8Array, contentType?: string): StoredFile =>
      storeFile(state, `webdav/files/${id}`, content, contentType),
    // Appends to the planned mishaps, so several calls line up several of them.
    spoilNextFile(mishap: FileMishap): void {
      plannedMishaps(state).push(mishap);
    },
  }),
} satisfies Area;
