import type { ConferenceMemberModel, ConferenceModel, Participant } from '../../call-engine';
import { droppedEvents, sentEvents, socketIOManager } from '../../connection/socket';
import { CHANGE_PARTICIPANT_MEDIA } from '../../core/consts';
import { checkStatusAdmin } from '../../core/helpers';
import { route } from '../../records/living';

const { OFF } = CHANGE_PARTICIPANT_MEDIA;

export interface MediaOrder {
  conferenceId?: string;
  media?: { audio?: number; video?: number };
  secondaryMedia?: { audio?: number; video?: number };
}

const SOURCES = [
  {
    order: { media: { audio: OFF } },
    isMeant: ({ media }: MediaOrder) => media?.audio === OFF,
    isOn: (participant: Participant) => participant.isStreamingAudio(),
  },
  {
    order: { media: { video: OFF } },
    isMeant: ({ media }: MediaOrder) => media?.video === OFF,
    isOn: (participant: Participant) => participant.isStreamingVideo(),
  },
  {
    order: { secondaryMedia: { audio: OFF, video: OFF } },
    isMeant: ({ secondaryMedia }: MediaOrder) => secondaryMedia?.video === OFF,
    isOn: (participant: Participant) =>
      participant.isStreamingSecondaryAudio() || participant.isStreamingSecondaryVideo(),
  },
];

type Source = (typeof SOURCES)[number];

/**
 * What the user has switched off for others, as long as it has not gone off. An order is lost with the line: once that is
 * back, those who have sent on ever since get it. Whoever has switched on again meanwhile does not.
 */
export class MediaOrders {
  private readonly disobeyed = new Map<ConferenceMemberModel, Set<Source>>();

  constructor(private readonly model: ConferenceModel) {}

  hear(): () => void {
    const note = (order: MediaOrder & { userId?: string }) => this.note(order);
    const orders = {
      conference_modify_participant_media: note,
      conference_modify_all_participant_media: note,
    };
    const line = socketIOManager.ioNsp;
    const repeat = () => this.repeat();
    line?.on('logined', repeat);
    const stops = [
      () => void line?.off('logined', repeat),
      route(sentEvents, orders),
      route(droppedEvents, orders),
      route(this.model.members, {
        'change:media:primary change:media:secondary': (member: ConferenceMemberModel) => this.forgetObeyed(member),
        remove: (member: ConferenceMemberModel) => this.disobeyed.delete(member),
      }),
    ];
    return () => {
      for (const stop of stops) stop();
    };
  }

  private note(order: MediaOrder & { userId?: string }): void {
    if (order.conferenceId !== this.model.id) return;
    const meant = SOURCES.filter(({ isMeant }) => isMeant(order));
    for (const member of this.model.members.models) {
      if (member.isMe() || (order.userId && order.userId !== member.get('userId'))) continue;
      this.disobeyed.set(member, new Set([...(this.disobeyed.get(member) ?? []), ...meant]));
      this.forgetObeyed(member);
    }
  }

  private forgetObeyed(member: ConferenceMemberModel): void {
    const participant = member.get('participant');
    const sources = this.disobeyed.get(member);
    for (const source of sources ?? []) if (!participant || !source.isOn(participant)) sources?.delete(source);
    if (sources?.size === 0) this.disobeyed.delete(member);
  }

  private repeat(): void {
    const orders = [...this.disobeyed].flatMap(([member, sources]) =>
      [...sources].map(({ order }) => ({ conferenceId: this.model.id, userId: member.get('userId'), ...order })),
    );
    this.disobeyed.clear();
    // The right may have gone with the line.
    if (!checkStatusAdmin(this.model.get('userStatus'))) return;
    for (const order of orders) if (order.userId) socketIOManager.emit('conference_modify_participant_media', order);
  }
}
