import { LANGUAGE, type Language } from './language';

/** Which of an entry's three forms goes with a count. English texts repeat their plural in the second and the third. */
export function pluralIndex(count: number, language: Language): 0 | 1 | 2 {
  if (language === LANGUAGE.ENGLISH) return Math.abs(count) === 1 ? 0 : 2;
  const whole = Math.trunc(Math.abs(count));
  const lastDigit = whole % 10;
  const isTeen = whole % 100 >= 10 && whole % 100 < 20;
  if (isTeen) return 2;
  if (lastDigit === 1) return 0;
  return lastDigit >= 2 && lastDigit <= 4 ? 1 : 2;
}
