/** A call as the history keeps it. */
export interface CallSnapshot {
  id: string;
  roomID: string;
  /** The kind of its chat: 0 telephone, 1 private, 3 room. */
  typeUnion: number;
  targetId: string;
  callType: string;
  typeMedia: number;
  userInitiate: string;
  created: number;
  /** Present once the call is over. */
  ended?: number;
  /** Whoever was rung or has joined. */
  users: {
    id: string;
    /** 1 incoming, 2 outgoing. */
    typeDirection: number;
    /** 1 calling, 2 talking, 4 missed, 5 finished, 6 rejected; the first two never in a call that is over. */
    status: number;
    started?: number;
    ended?: number;
  }[];
}
