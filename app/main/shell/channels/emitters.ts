/*
 * Sends typed messages from the host to a page, through a plain function or through a base class
 * for emitters that also carry a logger.
 */
import type { Contents } from '../../../runtime/api';
import type { PageArgs, PageChannel } from '../../../shared/channels';
import type { Logger } from '../../../shared/logging';

/** Sends a declared message. Where there is no page, nothing happens. */
export function sendToPage<Channel extends PageChannel>(
  page: Contents | undefined,
  channel: Channel,
  ...args: PageArgs<Channel>
): void {
  page?.send(channel, ...args);
}

export abstract class Emitter {
  constructor(protected readonly logger: Logger) {}
}

export abstract class WebContentsEmitter extends Emitter {
  /**
   * Unlike `sendToPage`, asks for a page that exists; callers that may have none use the function.
   */
  emit<Channel extends PageChannel>(page: Contents, channel: Channel, ...args: PageArgs<Channel>): void {
    sendToPage(page, channel, ...args);
  }
}
