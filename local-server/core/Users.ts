/*
 * Stores each user as JSON, beside a few columns that SQL can filter and sort by. The save method
 * derives those columns from the same object it serialises, so a change has to go through it to
 * keep both in step. Reads go through select, which lays the current online status over what was
 * stored.
 */
import type { Store } from './store/Store';

export interface Avatar {
  thumbnail: { nameOnServer: string };
  picture: { nameOnServer: string };
}

export const USER_TYPE = { inner: 1, externalPhone: 2, guest: 4 } as const;

export const organization = { _id: 1, organizationId: 'larkfield', name: 'Larkfield Studio' };

export interface User {
  _id: string;
  name: string;
  userid: string;
  type: (typeof USER_TYPE)[keyof typeof USER_TYPE];
  avatar: Avatar;
  color: string;
  created: number;
  attributes: { name: string; value: string; code: string }[];
  companyName: string;
  organization: typeof organization;
  organizationId: string;
  mood: { type: number; text: string };
  /** Follows the user's lines; never stored. */
  onlineStatus: 0 | 1;
  sip: { shortPhone: string }[];
  doNotDisturb: boolean;
  lastSeen: number | null;
  inCall: 0 | 1;
  showCallStatus: 0 | 1;
  description?: string;
  position?: string;
  departmentId?: string;
  manager?: { _id: string; name: string };
  extensionNumber?: string;
  provider?: { providerType: string };
}

/**
 * Both sizes point to the same file.
 */
export function avatarNamed(nameOnServer: string): Avatar {
  return { thumbnail: { nameOnServer }, picture: { nameOnServer } };
}

export const userTables = `
  CREATE TABLE users (
    id TEXT PRIMARY KEY, type INTEGER NOT NULL, login TEXT NOT NULL,
    -- In lower case, which SQLite cannot make of Cyrillic letters itself.
    sortName TEXT NOT NULL, searchText TEXT NOT NULL,
    record TEXT NOT NULL
  );
  CREATE INDEX usersByName ON users (type, sortName);
  CREATE INDEX usersByLogin ON users (login);`;

/** Everybody who can hold a token or be a member. */
export class Users {
  constructor(
    private readonly store: Store,
    private readonly isOnline: (userId: string) => boolean,
  ) {}

  get(id: string | undefined): User | undefined {
    return this.select('WHERE id = ?', id)[0];
  }

  /**
   * Only the given login is lowered, while save stores userid as it is, so a userid must be saved
   * in lower case to be found here. Guests and external phones are passed over even when their
   * userid matches.
   */
  byLogin(login: string): User | undefined {
    return this.select('WHERE login = ? AND type = ?', login.toLowerCase(), USER_TYPE.inner)[0];
  }

  /** `rest` is SQL that follows "FROM users". */
  select(rest: string, ...values: (string | number | undefined)[]): User[] {
    // The text of `rest` goes into the statement as it stands, so outside input belongs in
    // `values`, behind placeholders. Naming the table before the column lets `rest` join others
    // that have a `record` of their own.
    return this.store
      .records<User>(`SELECT users.record FROM users ${rest}`, ...values)
      .map((user) => ({ ...user, onlineStatus: this.isOnline(user._id) ? 1 : 0 }));
  }

  /**
   * The given fields are spread last and win over the defaults, even where one is explicitly
   * undefined.
   */
  add(fields: Pick<User, '_id' | 'name' | 'userid' | 'created'> & Partial<User>): User {
    return this.save({
      type: USER_TYPE.inner,
      avatar: avatarNamed('person'),
      color: '0x8c9bb0',
      attributes: [],
      companyName: organization.name,
      organization,
      organizationId: organization.organizationId,
      mood: { type: 0, text: '' },
      onlineStatus: 0,
      sip: [],
      doNotDisturb: false,
      lastSeen: null,
      inCall: 0,
      showCallStatus: 1,
      ...fields,
    });
  }

  /** Tells nobody. */
  save(user: User): User {
    // An existing id is updated in place; INSERT OR REPLACE would delete the row first and so
    // disturb rows that refer to it.
    this.store.run(
      `INSERT INTO users VALUES (?1, ?2, ?3, ?4, ?5, ?6)
       ON CONFLICT DO UPDATE SET type = ?2, login = ?3, sortName = ?4, searchText = ?5, record = ?6`,
      user._id,
      user.type,
      user.userid,
      user.name.toLowerCase(),
      searchTextOf(user),
      JSON.stringify(user),
    );
    return user;
  }
}

/**
 * Line breaks keep a search from matching across two fields: "Ann" followed by "abe" is not found
 * by "nnab". Absent fields leave empty lines. The text is in lower case, so a search term must be
 * lowered as well.
 */
function searchTextOf({ name, userid, position, description, companyName, sip, attributes }: User): string {
  const details = [...sip.map(({ shortPhone }) => shortPhone), ...attributes.map(({ value }) => value)];
  return [name, userid, position, description, companyName, ...details].join('\n').toLowerCase();
}
