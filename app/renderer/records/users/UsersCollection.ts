import { PagedCollection } from '../living';
import type { UserAttributes } from './records';
import { UserModel } from './UserModel';

export interface UserExclusions {
  excludeIds?: readonly string[] | null;
  /** Leaves out the members of these rooms, each named by its `roomID`. */
  excludeRoomIds?: readonly string[] | null;
}

/** The parameters of a request for the organisation's users that leave some out; lists are joined by commas. */
export function exclusionParameters({ excludeIds, excludeRoomIds }: UserExclusions): string[] {
  return Object.entries({ excludeIds, excludeRoomIds }).flatMap(([name, ids]) =>
    ids?.length ? `${name}=${ids.map(encodeURIComponent).join(',')}` : [],
  );
}

/** Users that a search has found, or, when fetched, the organisation's users page by page. */
export class UsersCollection extends PagedCollection<UserModel> {
  override model = UserModel;
  private readonly exclusions: UserExclusions;

  constructor(users?: (UserModel | UserAttributes)[] | null, exclusions: UserExclusions = {}) {
    super();
    this.exclusions = exclusions;
    if (users) this.reset(users, { silent: true });
  }

  override url = (): string => {
    const query = exclusionParameters(this.exclusions).join('&');
    return `${this.apiRoot}/user/list/${this.page}${query && `?${query}`}`;
  };
}
