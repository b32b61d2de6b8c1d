import { APP_EVENTS, eventBus } from '../bus';

const CHANNEL_NAME = 'channel_identifier';

/**
 * Turns every message of the window channel into a bus event. A channel object never hears itself, so the page opens
 * two: the first keeps listening, and through it the sign-in screen hears what this page's own router reports.
 */
class BroadcastChannelManager {
  private readonly channels: BroadcastChannel[] = [];

  init(): void {
    const opened = new BroadcastChannel(CHANNEL_NAME);
    opened.addEventListener('message', (event) => this.handleMessage(event));
    this.channels.push(opened);
  }

  handleMessage(event: MessageEvent): void {
    eventBus.trigger(APP_EVENTS.BROADCAST_CHANNEL_MESSAGE, event.data);
  }

  sendContextMessage(message: string): void {
    this.channels.at(-1)?.postMessage(message);
  }

  closeContext(): void {
    this.channels.pop()?.close();
  }
}

export const broadcastChannelManager = new BroadcastChannelManager();
