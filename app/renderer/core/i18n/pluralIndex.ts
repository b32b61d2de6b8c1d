/** Which of three forms goes with a count. The Russian rule serves both languages: English says "21 file". */
export function pluralIndex(count: number): 0 | 1 | 2 {
  const whole = Math.trunc(Math.abs(count));
  const lastDigit = whole % 10;
  const isTeen = whole % 100 >= 10 && whole % 100 < 20;
  if (isTeen) return 2;
  if (lastDigit === 1) return 0;
  return lastDigit >= 2 && lastDigit <= 4 ? 1 : 2;
}
