/*
 * Keeps what the host has asked of a session: listeners for downloads, and one route that turns a
 * request path into a target. The session list makes its default session at once and a named one
 * on first request, then hands out the same object for that name.
 */
import type { Download, Off } from '../api';
import { Emitter } from './Emitter';

/** The host's standing wishes towards a session, which hold before any engine runs. */
export class BaseSession extends Emitter<{ download: [Download] }> {
  private route: ((path: string) => string | undefined) | undefined;

  constructor(readonly partition: string | undefined) {
    super();
  }

  onDownload(listener: (download: Download) => void): Off {
    return this.on('download', listener);
  }

  forwardRequests(route: (path: string) => string | undefined): Off {
    this.route = route;
    // Clears the route only while it is still this one, so a late call cannot remove a route that
    // has replaced it.
    return () => {
      if (this.route === route) this.route = undefined;
    };
  }

  forwardTarget(path: string): string | undefined {
    return this.route?.(path);
  }
}

export class SessionList<Kind> {
  readonly default: Kind;
  private readonly partitions = new Map<string, Kind>();

  constructor(private readonly create: (partition: string | undefined) => Kind) {
    this.default = create(undefined);
  }

  partition(name: string | undefined): Kind {
    if (name === undefined) return this.default;
    const session = this.partitions.get(name) ?? this.create(name);
    this.partitions.set(name, session);
    return session;
  }

  all(): Kind[] {
    return [this.default, ...this.partitions.values()];
  }
}
