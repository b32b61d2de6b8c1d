import { perServer } from '../core';
import { MediaConference } from './MediaConference';

/** The running conferences. They live in memory: to a client, a restart of the server is their end. */
class MediaService {
  private readonly conferences = new Map<string, MediaConference>();

  create(name: string): MediaConference {
    const conference = new MediaConference(name);
    this.conferences.set(conference.id, conference);
    conference.once('ended', () => this.conferences.delete(conference.id));
    return conference;
  }

  find(conferenceId: string): MediaConference | undefined {
    return this.conferences.get(conferenceId);
  }

  all(): MediaConference[] {
    return [...this.conferences.values()];
  }

  /** Without a word to other areas: the server that they belong to is going, too. */
  async close(): Promise<void> {
    await Promise.all(this.all().map((conference) => conference.removeAllListeners().end()));
  }
}

export const mediaServiceOf = perServer(
  () => new MediaService(),
  (service) => service.close(),
);
