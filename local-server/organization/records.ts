/**
 * Declares the shapes of people, rooms and links that Directory fills, with the numbers for user
 * types and roles. Timestamps such as created are in milliseconds.
 */
export interface Avatar {
  thumbnail: { nameOnServer: string };
  picture: { nameOnServer: string };
}

export interface Organization {
  _id: number;
  organizationId: string;
  name: string;
}

export const INNER_USER = 1;
export const GUEST = 4;

export interface User {
  _id: string;
  name: string;
  /**
   * The login of a sample person; for a guest, Directory puts the email here.
   */
  userid: string;
  type: typeof INNER_USER | typeof GUEST;
  avatar: Avatar;
  color: string;
  created: number;
  attributes: { name: string; value: string; code: string }[];
  companyName: string;
  organization: Organization;
  organizationId: string;
  mood: { type: number; text: string };
  onlineStatus: 0 | 1;
  sip: { shortPhone: string }[];
  doNotDisturb: boolean;
  lastSeen: number | null;
  inCall: 0 | 1;
  showCallStatus: 0 | 1;
  description?: string;
  position?: string;
  extensionNumber?: string;
  provider?: { providerType: string };
}

/**
 * Bits, to be joined with | in a room member's status: 3 is both, 0 a plain member. A further role
 * needs the next free bit, 4.
 */
export const ROLE = { creator: 1, admin: 2 } as const;

export interface Room {
  _id: string;
  name: string;
  description: string;
  color: string;
  created: number;
  users: { id: string; status: number }[];
}

export interface Link {
  url: string;
  roomId: string;
  hasExpired: boolean;
  byApproveAccess: 0 | 1;
  useOneTimePassword: 0 | 1;
}

export function avatarNamed(nameOnServer: string): Avatar {
  return { thumbnail: { nameOnServer }, picture: { nameOnServer } };
}
