import type Backbone from 'backbone';
import _ from 'underscore';
import { IpcBadgeEvent } from '../../../../shared/channels/names';
import type { BadgeCount } from '../../../../shared/records';
import { BaseModel, UNTIL_ANSWERED } from '../../../connection/rest';
import { asRecord } from '../../../connection/session';
import { MIN_SERVER_VERSION } from '../../../core/consts';
import { compareAvailabilityFeatures } from '../../../core/helpers';
import { hostIpc } from '../../../core/host';

const BADGE_DELAY_MS = 500;
const NOTHING: BadgeCount = { chatCount: 0, messageCount: 0 };

type MissedCounters = Partial<BadgeCount> & { conferenceCount?: number };

export interface ServerCounters {
  historyUnreadCount?: number;
  messageUnreadCount?: number;
}

/** What the user has missed. The sidebar's dots and the host's badge both show the page's one `missedCounters`. */
export class MissedCountersModel extends BaseModel<MissedCounters> {
  url = (): string => '/user/missed';
  /** Unknown at first: the host still shows what the page told it before a reload. */
  previousUnreadedMessagesCount?: BadgeCount;
  private request?: { abort(): void };
  private badgeTimer?: number;
  private isBadgeForced = false;
  /** The server has sent its counters since the request left, so the answer's may be the older ones. */
  private hasNewerCounts = false;

  /** Asked each time, because this record outlives a change of server. */
  get isMissedChatsCounterAvailable(): boolean {
    return compareAvailabilityFeatures(MIN_SERVER_VERSION.MISSED_CHATS_COUNTER);
  }

  fetch(options?: Backbone.ModelFetchOptions): JQueryXHR {
    this.request?.abort();
    this.hasNewerCounts = false;
    const request = super.fetch({ ...UNTIL_ANSWERED, ...options });
    this.request = request;
    return request;
  }

  parse(answer: unknown): MissedCounters {
    const counters = asRecord(asRecord(answer).data);
    this.updateBadgeSoon();
    return this.hasNewerCounts ? _.omit(counters, 'chatCount', 'messageCount') : counters;
  }

  handleUpdateCounters(counters: ServerCounters | undefined): void {
    this.hasNewerCounts = true;
    this.set({ chatCount: counters?.historyUnreadCount, messageCount: counters?.messageUnreadCount });
    this.updateBadgeSoon();
  }

  /** Older servers send no counters: the chat list's total stands in for them, and the badge is left alone. */
  handleUpdateMissedMessageCounter(messageCount: number): void {
    if (!this.isMissedChatsCounterAvailable) this.set({ messageCount });
  }

  /** The user has chosen what the badge counts: the host needs the same numbers again. */
  handleCountersUpdated(): void {
    this.isBadgeForced = true;
    this.updateBadgeSoon();
  }

  handleUpdateUnreadMessagesCount(counts: BadgeCount, isForced = false): void {
    if (!isForced && _.isEqual(counts, this.previousUnreadedMessagesCount)) return;
    this.previousUnreadedMessagesCount = counts;
    hostIpc.send(IpcBadgeEvent.updateBadgeCount, counts);
  }

  /** Forgets this session's numbers. The host clears the badge itself at a logout. */
  release(): void {
    this.request?.abort();
    clearTimeout(this.badgeTimer);
    this.previousUnreadedMessagesCount = NOTHING;
    this.isBadgeForced = false;
    this.clear();
  }

  /** The server has nothing to delete here. */
  destroy(): false {
    this.release();
    return false;
  }

  private updateBadgeSoon(): void {
    if (!this.isMissedChatsCounterAvailable) return;
    clearTimeout(this.badgeTimer);
    this.badgeTimer = window.setTimeout(() => {
      const [chatCount, messageCount] = [Number(this.get('chatCount')) || 0, Number(this.get('messageCount')) || 0];
      this.handleUpdateUnreadMessagesCount({ chatCount, messageCount }, this.isBadgeForced);
      this.isBadgeForced = false;
    }, BADGE_DELAY_MS);
  }
}

export const missedCounters = new MissedCountersModel();
