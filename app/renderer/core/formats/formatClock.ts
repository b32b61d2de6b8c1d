/** Joins the parts of a duration as a clock shows them: 2 and 5 give "02:05". */
export function formatClock(...parts: number[]): string {
  return parts.map((part) => String(part).padStart(2, '0')).join(':');
}
