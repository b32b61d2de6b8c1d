import { openMessenger } from '../openMessenger';

export default function start(args: string[]): Promise<never> {
  return openMessenger('local', { hostArgs: args });
}
