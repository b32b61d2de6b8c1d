import { randomUUID } from 'node:crypto';
import type { Account, LocalServer } from '../../local-server';

/** On another device, for which the server ends every session of the account. Answers what opens it now. */
export async function changePassword({ knobs }: LocalServer, account: Account): Promise<Account> {
  const [{ id, password: currentPassword }, newPassword] = [account, randomUUID()];
  await knobs.requestAs(id, 'POST /user/updatepassword', { currentPassword, newPassword });
  knobs.revokeTokens(id);
  knobs.emitTo(id, 'logout', { userId: id });
  return { ...account, password: newPassword };
}
