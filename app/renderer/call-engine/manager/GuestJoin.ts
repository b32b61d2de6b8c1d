/*
 * Decides, each time it is run, which media settings a guest gets to see. A run does nothing
 * unless local storage marks the user as a guest and no earlier offer is still open. It then looks
 * for a call whose target is the linked room: a match leads to settings that carry that call, no
 * match to the plain ones.
 */
import { loggable } from '../../connection/logging';
import { mediaCheck } from '../../connection/session';
import { LocalStorageLink, LocalStorageLoginExternalUser } from '../../core/consts';
import { log } from '../../core/logging';
import { localStorageManager } from '../../core/storage';
import type { OutgoingCall } from '../../records/calls';
import { RoomModel } from '../../records/rooms';
import type { ConferenceModel } from '../conference/ConferenceModel';

interface Calls {
  conferenceCollection: { findWhere(attributes: { targetId: string }): ConferenceModel | undefined };
  openMediaSettings(isJoining?: boolean, call?: OutgoingCall): Promise<void>;
}

/**
 * Leads a guest who came by an invitation link into the call that runs in the linked room: past the media settings,
 * whose button then joins. Both the sign-in and the socket's connection ask for it, so without a call the first one waits.
 */
export class GuestJoin {
  /**
   * True only while an offer to join is pending. It is set before the first await, so a second run
   * in the meantime returns at once.
   */
  isLoginExternalUser = false;
  attemptsOpenMediaSettings = 0;

  constructor(private readonly calls: Calls) {}

  reset(): void {
    this.isLoginExternalUser = false;
    this.attemptsOpenMediaSettings = 0;
  }

  async run(): Promise<void> {
    const isGuest = localStorageManager.get(LocalStorageLoginExternalUser);
    if (!isGuest || this.isLoginExternalUser) return;
    const roomId = String(localStorageManager.getRecord(LocalStorageLink)?._id ?? '');
    const conference = roomId && this.calls.conferenceCollection.findWhere({ targetId: roomId });
    if (conference) await this.offerToJoin(roomId, conference);
    else await this.offerSettings();
  }

  private async offerSettings(): Promise<void> {
    // The first run counts to 1 and stops before `mediaCheck` is asked. From the second on, `take`
    // alone decides, until `reset` zeroes the count.
    if (++this.attemptsOpenMediaSettings >= 2 && mediaCheck.take()) await this.calls.openMediaSettings();
  }

  private async offerToJoin(roomId: string, conference: ConferenceModel): Promise<void> {
    this.isLoginExternalUser = true;
    try {
      const room = new RoomModel({ id: roomId });
      await room.fetch();
      const { userInitiate, typeMedia, typeUnion, roomID, callType } = conference.attributes;
      // Where both have a key, the room's value wins, as it is spread last.
      const { usersCount, avatar, name } = { ...conference.attributes, ...room.attributes };
      await this.calls.openMediaSettings(true, {
        userInitiate,
        typeMedia,
        typeUnion,
        roomID,
        usersCount,
        avatar: avatar as OutgoingCall['avatar'],
        name: name ?? undefined,
        targetID: roomId,
        callType,
        isExternal: false,
      });
      mediaCheck.take();
      // Reached only if the fetch and the settings succeeded. After a failure the mark stays, so a
      // later run can offer again.
      localStorageManager.del(LocalStorageLoginExternalUser);
    } catch (failure) {
      log.warn('The room of the invitation is not known', loggable(failure));
    } finally {
      this.isLoginExternalUser = false;
    }
  }
}
