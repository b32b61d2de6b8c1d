import { openMessenger } from '../openMessenger';

export default function start(): Promise<never> {
  return openMessenger('local');
}
