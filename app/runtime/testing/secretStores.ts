import { existsSync, readFileSync } from 'node:fs';
import type { Secrets } from '../api';
import { deferred } from '../common/promises';
import { writeWhole } from '../common/writeWhole';

export class MemorySecrets implements Secrets {
  readonly entries = new Map<string, string>();
  /** A "broken" store fails every call; a "locked" one keeps them waiting for `answerPrompt`. */
  condition: 'open' | 'broken' | 'locked' = 'open';
  private prompt = deferred();

  /** The user gives the password, or cancels. */
  answerPrompt(condition: 'open' | 'broken'): void {
    this.condition = condition;
    this.prompt.resolve();
    this.prompt = deferred();
  }

  private async reach(): Promise<void> {
    if (this.condition === 'locked') await this.prompt.promise;
    if (this.condition === 'broken') throw new Error('There is no credential store');
  }

  async get(service: string, account: string): Promise<string | undefined> {
    await this.reach();
    return this.entries.get(`${service}/${account}`);
  }

  async set(service: string, account: string, secret: string): Promise<void> {
    await this.reach();
    this.entries.set(`${service}/${account}`, secret);
  }
}

/** Outlasts a restart. For tests only: the file holds the secrets in the clear. */
export function fileSecrets(path: string): Secrets {
  const read = (): Record<string, string> => (existsSync(path) ? JSON.parse(readFileSync(path, 'utf8')) : {});
  return {
    get: async (service, account) => read()[`${service}/${account}`],
    set: async (service, account, secret) =>
      writeWhole(path, JSON.stringify({ ...read(), [`${service}/${account}`]: secret })),
  };
}
