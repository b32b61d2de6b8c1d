import { type Figure, median } from '../../../shared/Figure';
import { decryptText, encryptText } from '.';

const FRAME_MS = 1000 / 60;
const MESSAGES_ON_SCREEN = 50;

export default async function (): Promise<Figure[]> {
  const text = 'Встреча перенесена на десять, see you in the small room. '.repeat(3);
  const records = Array.from({ length: MESSAGES_ON_SCREEN }, () => encryptText(text));
  const runsMs = Array.from({ length: 21 }, () => {
    const start = performance.now();
    for (const record of records) decryptText(record);
    return performance.now() - start;
  });
  return [{ name: 'decipher a screen of 50 messages', value: median(runsMs), unit: 'ms', against: FRAME_MS }];
}
