import { injector } from '../injector';

/** What the helpers ask of the session, which lives in a layer above them. */
interface Session {
  getUserId(): string | null | undefined;
  getUserType(): number | null | undefined;
  getUserJSON(): { name?: string | null; userid?: string | null; companyName?: string | null } | null | undefined;
  getServer(): string;
}

export function getSession(): Session {
  return injector.get('login.user.manager');
}
