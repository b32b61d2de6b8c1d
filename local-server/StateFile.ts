import { randomInt } from 'node:crypto';
import { existsSync, mkdirSync, readFileSync, renameSync, writeFileSync } from 'node:fs';
import { dirname } from 'node:path';
import { z } from 'zod';

const LastingStateSchema = z.object({
  password: z.string(),
  grants: z.array(
    z.object({ userId: z.string(), accessHash: z.string(), expiresAt: z.number(), refreshHashes: z.array(z.string()) }),
  ),
  guests: z.array(
    z.object({ id: z.string(), name: z.string(), email: z.string(), roomId: z.string(), created: z.number() }),
  ),
});

export type LastingState = z.infer<typeof LastingStateSchema>;

/** What a signed-in client relies on after a restart. Without a path it lasts as long as the process. */
export class StateFile {
  readonly state: LastingState;

  constructor(private readonly path?: string) {
    this.state = this.read() ?? { password: makePassword(), grants: [], guests: [] };
    this.save();
  }

  save(): void {
    if (!this.path) return;
    mkdirSync(dirname(this.path), { recursive: true });
    writeFileSync(`${this.path}.new`, JSON.stringify(this.state), { mode: 0o600 });
    renameSync(`${this.path}.new`, this.path);
  }

  private read(): LastingState | undefined {
    if (!this.path || !existsSync(this.path)) return undefined;
    try {
      return LastingStateSchema.parse(JSON.parse(readFileSync(this.path, 'utf8')));
    } catch {
      console.warn('The local server cannot read its state file and starts afresh.');
      return undefined;
    }
  }
}

/** Easy to type, yet not the same everywhere: any page in any browser on this machine can reach the server. */
function makePassword(): string {
  const letter = (letters: string) => letters.charAt(randomInt(letters.length));
  const word = () => [1, 2, 3].map(() => letter('bdfgkmnprstvz') + letter('aeiou')).join('');
  return `${word()}-${word()}`;
}
