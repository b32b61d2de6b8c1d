/** Digits are cut, never rounded: a chip must not claim more than there is. */
export function counterText(count: number): string {
  if (count < 1000) return String(count);
  const thousands = Math.floor(count / 1000);
  return count < 10_000 ? `${thousands}.${Math.floor(count / 100) % 10}K` : `${Math.min(thousands, 20)}K`;
}
