import type { NotificationData } from '../clientMessage';
import type { NotificationRecord } from '../content/NotificationBuilder';

/** A way to put notifications on the screen. None of its operations fails: a failure costs one log line. */
export interface NotificationStrategy {
  show(record: NotificationRecord): Promise<void>;
  /** Without a tag, all. */
  close(tag?: string): void;
  getData(): NotificationData | undefined;
  /** Follows clicks that reach the page from outside. Answers the way to stop. */
  listen(): () => void;
}
