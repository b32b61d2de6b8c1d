import { createHash, randomBytes } from 'node:crypto';

/** Sample ids are the same in every installation. */
export function idOf(name: string): string {
  return createHash('sha256').update(name).digest('hex').slice(0, 24);
}

export function randomId(): string {
  return randomBytes(12).toString('hex');
}
