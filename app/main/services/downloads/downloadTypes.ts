import type { Readable } from 'node:stream';

export const FileSize = { KB: 1024, MB: 1024 ** 2, GB: 1024 ** 3 } as const;

export interface DownloadFile {
  url: string;
  name: string;
  /** In bytes. Without it, the server's answer tells. */
  size?: number;
  /** For a file that is on its way already, or that no server has. */
  content?: Readable;
}

export interface SingleDownload extends DownloadFile {
  extension: string | undefined;
}
