/*
 * Starts resumable uploads and tells a room's history endpoint what the user is doing. The two
 * share no state: `sendTus` gives back an upload that is already running, for the caller to hold,
 * while `sendNotification` makes one short request of its own.
 */
import { CLIENT_ERROR, safePath } from '../../connection/rest';
import { loginUserManager } from '../../connection/session';
import { config } from '../../core/config';
import { API_HEADERS } from '../../core/consts';
import { log } from '../../core/logging';
import { ResumableUpload, type UploadListener } from './ResumableUpload';

const NOTICE_TIMEOUT_MS = 10_000;

export const UploadService = {
  sendTus(file: File, listener: UploadListener): ResumableUpload {
    const upload = new ResumableUpload(file, listener);
    upload.start();
    return upload;
  },

  /** Never fails. It goes past the REST client, which would send a lost notice again when it is no longer true. */
  async sendNotification(roomID: string, notice: { action: string; command: string }): Promise<void> {
    const token = loginUserManager.getTokenFor(config.APIEndpoint);
    // Without a token for this endpoint nothing is sent, and the caller is not told.
    if (!token) return;
    const answer = await fetch(config.APIEndpoint + safePath`/history/${roomID}/action`, {
      method: 'POST',
      headers: { 'Content-Type': 'application/json', [API_HEADERS.ACCESS_TOKEN]: token },
      body: JSON.stringify(notice),
      signal: AbortSignal.timeout(NOTICE_TIMEOUT_MS),
    }).catch(() => undefined);
    // A broken connection and the ten-second timeout have both become `undefined` above, so this
    // looks at an answer that really came.
    if (answer?.status === CLIENT_ERROR.UNAUTHORIZED) log.error('Invalid Token error');
  },
};
