import type { Session } from '../../../runtime/api';

export const FileSize = { KB: 1024, MB: 1024 ** 2, GB: 1024 ** 3 } as const;

export interface DownloadFile {
  url: string;
  name: string;
  /** In bytes. Without it, the server's answer tells. */
  size?: number;
  /** The content of a file that the page made: no server has it. */
  bytes?: Uint8Array;
  /** Whose logins the server asks for, if not the messenger's. */
  session?: Session;
}

export interface SingleDownload extends DownloadFile {
  extension: string | undefined;
}
