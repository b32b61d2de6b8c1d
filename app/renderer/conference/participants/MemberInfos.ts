import { type ConferenceMemberModel, ConferenceService } from '../../call-engine';
import { log } from '../../core/logging';

const SHOWN_ATTRIBUTES = ['avatar', 'name', 'userId'] as const;

/** Asks the server who the members of the media session are: once for each, unless the answer fails or lacks them. */
export class MemberInfos {
  /** The records, because whoever comes back has a new one under the same id. */
  private readonly asked = new WeakSet<ConferenceMemberModel>();

  /** `conferenceId` is that of the media session. */
  constructor(private readonly conferenceId: string) {}

  request(members: readonly ConferenceMemberModel[]): void {
    const unknown = members.filter(
      (member) => !this.asked.has(member) && SHOWN_ATTRIBUTES.some((name) => !member.get(name)),
    );
    if (unknown.length === 0) return;
    for (const member of unknown) this.asked.add(member);

    ConferenceService.getParticipantsInfo(
      this.conferenceId,
      unknown.map(({ id }) => String(id)),
      (answer) => {
        const records = [answer ?? []].flat();
        for (const member of unknown) {
          const record = records.find(({ veskoUserId }) => veskoUserId === member.id);
          if (record) member.setMemberInfo(record);
          else this.asked.delete(member);
        }
      },
      (error) => {
        for (const member of unknown) this.asked.delete(member);
        log.error("Can't get the participants' info", error);
      },
    );
  }
}
