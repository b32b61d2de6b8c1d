import type { Thing } from './eyes';

/** What somebody does at mouse and keyboard. */
export type Deed =
  | { does: 'press'; thing: Thing; window: string; isRight: boolean; secondAfterMs?: number; restMs: number }
  | { does: 'key'; key: string; times: number; isHeld: boolean; restMs: number }
  | { does: 'search'; chat: string; keyMs: number }
  | { does: 'wheel'; by: number }
  | { does: 'follow a notice' }
  | { does: 'drop a file' }
  | { does: 'resize'; width: number; height: number }
  | { does: 'write'; text: string; delayMs: number; isSent: boolean }
  | { does: 'wait'; ms: number; isElsewhere: boolean };

/** What befalls them while they do it. Its details fall the same way whenever the luck is the same. */
export interface Blow {
  what: string;
  afterMs: number;
  luck: number;
}

/** Between two steps: what is typed while a page loads is lost, and may be. */
export type Break = 'a quiet moment' | 'a second look' | 'reload' | 'quit' | 'crash' | 'end of the session';

/** A walk is a list of these, and can be walked again. */
export type Step = { deed: Deed; blow?: Blow } | { breaks: Break };

export function tell(deed: Deed): string {
  switch (deed.does) {
    case 'press':
      return `${deed.isRight ? 'right-clicks' : deed.secondAfterMs ? 'double-clicks' : 'presses'} the ${deed.thing.kind} "${deed.thing.name}"`;
    case 'key':
      return `${deed.isHeld ? 'holds' : 'presses'} ${deed.key}${deed.times > 1 && !deed.isHeld ? ` ${deed.times} times` : ''}`;
    case 'search':
      return `opens ${deed.chat} by the header's search`;
    case 'wheel':
      return 'turns the wheel';
    case 'follow a notice':
      return 'clicks the last notice';
    case 'drop a file':
      return 'drops a file on the chat';
    case 'resize':
      return `makes the window ${deed.width} by ${deed.height}`;
    case 'write':
      return `writes "${deed.text}"${deed.isSent ? ' and sends it' : ''}`;
    case 'wait':
      return deed.isElsewhere ? 'looks elsewhere' : 'waits';
  }
}
