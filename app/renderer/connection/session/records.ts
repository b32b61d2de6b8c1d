export interface AvatarRecord {
  thumbnail?: { nameOnServer?: string };
  picture?: { nameOnServer?: string };
}

export interface MuteEntry {
  id: string;
  chatType: string;
  roomID?: string;
}

export interface OrganizationRecord {
  _id?: number | string;
  organizationId?: string;
  name?: string;
}

/** The server may leave out any field, and sends more than these. */
export interface UserRecord {
  _id?: string;
  name?: string;
  userid?: string;
  type?: number;
  created?: number;
  color?: string;
  avatar?: AvatarRecord;
  companyName?: string;
  organization?: OrganizationRecord;
  position?: string;
  description?: string;
  extensionNumber?: string;
  mood?: { type: number; text?: string };
  onlineStatus?: number;
  inCall?: number;
  provider?: { providerType?: string };
  doNotDisturb?: boolean;
  showCallStatus?: number;
  muted?: MuteEntry[];
}

export interface LoginState {
  isNotFirstLogin?: boolean;
  /** See `mediaCheck`. */
  isMediaCheckDue?: boolean;
}

export interface SignInAnswer {
  user: UserRecord;
  newToken: string;
  refreshToken?: string;
  tokenExpiresIn?: number;
  organization?: OrganizationRecord;
  hasChats?: boolean;
}

export function isSignInAnswer(data: unknown): data is SignInAnswer {
  const { user, newToken } = asRecord(data);
  return [asRecord(user)._id, newToken].every((text) => typeof text === 'string' && text !== '');
}

const TEXT_FIELDS = ['name', 'userid', 'color', 'companyName', 'position', 'description', 'extensionNumber'] as const;

/** Every screen cuts and compares these as texts. The record is stored, so one of another kind would break every start. */
export function withSoundTexts(record: UserRecord): UserRecord {
  const sound = { ...record };
  for (const field of TEXT_FIELDS) {
    const value: unknown = record[field];
    if (typeof value === 'number') sound[field] = String(value);
    else if (typeof value !== 'string' && value !== null) delete sound[field];
  }
  return sound;
}

/** For reading what the server sent: anything but a record has no fields. */
export function asRecord(value: unknown): Record<string, unknown> {
  return typeof value === 'object' && value !== null && !Array.isArray(value) ? (value as Record<string, unknown>) : {};
}
