/*
 * Keeps the missed counters, which come from a fetch and are then partly overwritten by events on
 * the socket channel.
 */
import type Backbone from 'backbone';
import { BaseModel, type Envelope } from '../connection/rest';
import { APP_EVENTS, channel } from '../core/bus';

interface ServerCounters {
  historyUnreadCount?: number;
  messageUnreadCount?: number;
}

/** What the user has missed: `chatCount`, `messageCount` and `conferenceCount`, following the server. */
export class MissedCountersModel extends BaseModel {
  url = (): string => '/user/missed';
  private request?: { abort(): void };

  initialize(): void {
    this.listenTo(channel('socket-channel'), APP_EVENTS.APP_UPDATE_MISSED_COUNTERS, this.handleUpdateCounters);
  }

  /**
   * Aborts the request before it, so an older answer cannot arrive late and replace a newer one.
   */
  fetch(options?: Backbone.ModelFetchOptions): JQueryXHR {
    this.request?.abort();
    const request = super.fetch(options);
    this.request = request;
    return request;
  }

  parse(answer: Partial<Envelope<object>> | undefined): object {
    return answer?.data ?? {};
  }

  /**
   * Translates the server's names and leaves `conferenceCount` alone. Without a payload both
   * counts become undefined.
   */
  handleUpdateCounters(counters: ServerCounters | undefined): void {
    this.set({ chatCount: counters?.historyUnreadCount, messageCount: counters?.messageUnreadCount });
  }

  /**
   * Stops both sources, the running request and the events.
   */
  release(): void {
    this.request?.abort();
    this.stopListening();
  }
}
