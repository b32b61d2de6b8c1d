import type { Protocol } from 'devtools-protocol';
import type { PageConsoleLine } from '../../api';
import type { Link } from '../engine/Pipe';

const LEVELS: Record<string, PageConsoleLine['level']> = {
  debug: 'debug',
  warning: 'warn',
  error: 'error',
  assert: 'error',
};

function textOf({ value, description, preview, subtype, type }: Protocol.Runtime.RemoteObject): string {
  if (value !== undefined) return String(value);
  if (!preview || subtype === 'error') return description ?? type;
  const parts = preview.properties.map((part) => (subtype === 'array' ? part.value : `${part.name}: ${part.value}`));
  const list = [...parts, ...(preview.overflow ? ['…'] : [])].join(', ');
  return subtype === 'array' ? `[${list}]` : `{ ${list} }`;
}

export function watchConsole(link: Link, write: (level: PageConsoleLine['level'], text: string) => void): void {
  link.on('Runtime.consoleAPICalled', ({ type, args }) => {
    write(LEVELS[type] ?? 'info', args.map(textOf).join(' '));
    // The page would keep every logged object alive for this link.
    if (args.some(({ objectId }) => objectId)) link.tell('Runtime.releaseObjectGroup', { objectGroup: 'console' });
  });
  link.on('Runtime.exceptionThrown', ({ exceptionDetails: { text, exception } }) =>
    write('error', exception ? `${text} ${textOf(exception)}` : text),
  );
}
