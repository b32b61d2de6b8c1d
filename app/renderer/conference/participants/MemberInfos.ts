import { type ConferenceMemberModel, type ConferenceMembersCollection, ConferenceService } from '../../call-engine';
import { log } from '../../core/logging';

const SHOWN_ATTRIBUTES = ['avatar', 'name', 'userId'] as const;

/** Asks the server who the members of the media session are: once for each, unless the answer fails or lacks them. */
export class MemberInfos {
  private readonly askedIds = new Set<string>();

  /** `conferenceId` is that of the media session. */
  constructor(
    private readonly conferenceId: string,
    private readonly members: ConferenceMembersCollection,
  ) {}

  request(members: readonly ConferenceMemberModel[]): void {
    const ids = members
      .filter((member) => SHOWN_ATTRIBUTES.some((name) => !member.get(name)))
      .map(({ id }) => String(id))
      .filter((id) => !this.askedIds.has(id));
    if (ids.length === 0) return;
    for (const id of ids) this.askedIds.add(id);

    ConferenceService.getParticipantsInfo(
      this.conferenceId,
      ids,
      (answer) => {
        const records = [answer ?? []].flat();
        for (const id of ids) {
          const record = records.find(({ veskoUserId }) => veskoUserId === id);
          if (record) this.members.get(id)?.setMemberInfo(record);
          else this.askedIds.delete(id);
        }
      },
      (error) => {
        for (const id of ids) this.askedIds.delete(id);
        log.error("Can't get the participants' info", error);
      },
    );
  }
}
