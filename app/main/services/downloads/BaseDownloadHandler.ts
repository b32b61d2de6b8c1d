import { join } from 'node:path';
import { pipeline } from 'node:stream/promises';
import { ReadableStream } from 'node:stream/web';
import type { DesktopRuntime } from '../../../runtime/api';
import type { Logger } from '../../../shared/logging';
import type { DownloadRequest } from '../../../shared/records';
import { lazyInject, TYPES } from '../../shell/container';
import { plainFileName } from '../../shell/entry/fileOfLink';
import type { FileService } from '../../shell/files/FileService';
import { throttle } from '../../shell/timing/throttle';
import type { ProgressService } from '../progress/ProgressService';
import type { DownloadFile } from './downloadTypes';
import { fittingName } from './fittingName';
import { JobProgress, percentOf, REPORT_INTERVAL_MS } from './JobProgress';
import { PartFile } from './PartFile';

const SILENCE_LIMIT_MS = 60_000;

/** Fetches files into a folder. A file is there whole or not at all, and none that was there is replaced. */
export abstract class BaseDownloadHandler {
  @lazyInject(TYPES.Logger) private readonly logger!: Logger;
  @lazyInject(TYPES.FileService) private readonly files!: FileService;
  @lazyInject(TYPES.ProgressService) private readonly progress!: ProgressService;
  @lazyInject(TYPES.Runtime) private readonly runtime!: DesktopRuntime;

  getUniqueFileName(folder: string, name: string, taken?: ReadonlySet<string>): string {
    let candidate = fittingName(name);
    for (let number = 1; taken?.has(candidate) || this.files.existsSync(join(folder, candidate)); number++) {
      candidate = fittingName(name, `(${number})`);
    }
    return candidate;
  }

  updateFileNames(batch: DownloadRequest, folder: string): DownloadRequest {
    const taken = new Set<string>();
    const files = batch.files.map((file) => {
      const name = this.getUniqueFileName(folder, plainFileName(file.name), taken);
      taken.add(name);
      return { ...file, name };
    });
    return { ...batch, files };
  }

  downloadMultiple(batch: DownloadRequest, folder: string): Promise<void> {
    this.logger.debug(`Download multiple files: ${batch.files.length}`);
    const { files } = this.updateFileNames(batch, folder);
    const totalBytes = files.reduce((sum, { size }) => sum + size, 0);
    const job = new JobProgress(totalBytes, this.logger, this.progress);
    return job.follow(this.downloadEach(files, (file) => this.downloadFile(file, folder, job)));
  }

  downloadSingle(file: DownloadFile, folder: string): Promise<void> {
    const job = new JobProgress(file.size ?? 0, this.logger, this.progress);
    return job.follow(this.downloadFile(file, folder, job));
  }

  protected abstract downloadEach(
    files: DownloadFile[],
    download: (file: DownloadFile) => Promise<void>,
  ): Promise<unknown>;

  private async downloadFile(file: DownloadFile, folder: string, job: JobProgress): Promise<void> {
    this.logger.debug(`Starting download for file: ${file.name}`);
    const request = new AbortController();
    const silence = setTimeout(() => request.abort(new Error('The server has gone silent')), SILENCE_LIMIT_MS);
    try {
      const response = await this.downloadFileWithNet(file, folder, request.signal);
      const size = file.size || Number(response.headers.get('content-length')) || 0;
      if (!file.size) job.totalBytes += size;
      const chunks = this.counted(response, { ...file, size }, job, () => silence.refresh());
      const path = await this.save(chunks, folder, file.name);
      this.logger.debug(`Completed download for file: ${path}`);
    } catch (error) {
      this.logger.error(`Failed to download file: ${file.name}`);
      throw request.signal.reason ?? error;
    } finally {
      clearTimeout(silence);
      request.abort();
    }
  }

  private async downloadFileWithNet(file: DownloadFile, folder: string, signal: AbortSignal) {
    const { url, name, content } = file;
    if (content) {
      signal.addEventListener('abort', () => content.destroy());
      return new Response(ReadableStream.from(content) as BodyInit);
    }
    const response = await this.runtime.sessions.default.fetch(url, { signal }).catch((error) => {
      this.logger.error(`Request error for file: ${join(folder, name)}`);
      throw error;
    });
    if (response.status === 200) return response;
    this.logger.error(`Failed to download file "${name}": HTTP ${response.status}`);
    throw new Error(`Request failed. Status code: ${response.status}`);
  }

  private async *counted(response: Response, { name, size }: SizedFile, job: JobProgress, onData: () => void) {
    const log = (percent: number) => this.logger.debug(`Progress for ${name}: ${percent}%`);
    const report = throttle(log, REPORT_INTERVAL_MS);
    let received = 0;
    try {
      for await (const chunk of response.body ?? []) {
        onData();
        received += chunk.length;
        report(percentOf(received, size));
        job.advance(chunk.length);
        yield chunk;
      }
    } finally {
      report.cancel();
    }
    log(100);
    // The job's total was made of the declared sizes.
    job.advance(size - received);
  }

  private async save(chunks: AsyncIterable<Uint8Array>, folder: string, name: string): Promise<string> {
    let part: PartFile | undefined;
    const stopGuarding = this.runtime.app.once('willExit', () => part?.discard());
    try {
      part = new PartFile(folder);
      await pipeline(chunks, part.stream);
      return await part.publish(this.getUniqueFileName(folder, name));
    } catch (error) {
      const what = isFileError(error) ? 'File stream error for file' : 'Error downloading file';
      this.logger.error(`${what}: ${join(folder, name)}`);
      part?.discard();
      throw error;
    } finally {
      stopGuarding();
    }
  }
}

type SizedFile = DownloadFile & { size: number };

function isFileError(error: unknown): boolean {
  return ['open', 'write', 'close', 'rename'].includes((error as NodeJS.ErrnoException).syscall ?? '');
}
