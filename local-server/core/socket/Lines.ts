export interface ClientLine {
  userId: string;
  /** Stands for somebody who is shown as online without a window. */
  isStandIn?: boolean;
  /** The same again after a reconnect, another after a reload of the page. */
  processId?: string;
  send(event: string, payload?: unknown): void;
}

/** A window whose line is cut is soon back. */
const MOST_ABSENCE_MS = 60_000;

/** The sockets that have logged in. A user is online for as long as one of theirs is in here. */
export class Lines {
  private readonly byUser = new Map<string, Set<ClientLine>>();
  /** When somebody's window was last heard of. */
  private readonly lastHeard = new Map<string, number>();

  constructor(
    private readonly onPresence: (userId: string, isOnline: boolean) => void,
    private readonly onArrival: (line: ClientLine) => void,
  ) {}

  add(line: ClientLine): void {
    const others = this.byUser.get(line.userId);
    this.byUser.set(line.userId, (others ?? new Set()).add(line));
    if (!others) this.onPresence(line.userId, true);
    this.onArrival(line);
  }

  delete(line: ClientLine): void {
    const lines = this.byUser.get(line.userId);
    if (!lines?.delete(line)) return;
    if (!line.isStandIn) this.lastHeard.set(line.userId, Date.now());
    if (lines.size > 0) return;
    this.byUser.delete(line.userId);
    this.onPresence(line.userId, false);
  }

  /** Tells nobody. */
  clear(): void {
    this.byUser.clear();
    this.lastHeard.clear();
  }

  isOnline(userId: string): boolean {
    return this.byUser.has(userId);
  }

  /** Nobody else acts for such a user. */
  hasWindow(userId: string): boolean {
    const isSoonBack = Date.now() - (this.lastHeard.get(userId) ?? 0) < MOST_ABSENCE_MS;
    return isSoonBack || this.of(userId).some((line) => !line.isStandIn);
  }

  of(userId: string): ClientLine[] {
    return [...(this.byUser.get(userId) ?? [])];
  }

  onlineUserIds(): string[] {
    return [...this.byUser.keys()];
  }
}
