/** Compares dotted versions part by part. A missing part counts as 0; one that is no number closes the gate. */
export function isVersionAtLeast(version: unknown, required: string): boolean {
  if (!version || typeof version !== 'string') return false;
  const actual = version.split('.').map(Number);
  const wanted = required.split('.').map(Number);
  for (let index = 0; index < Math.max(actual.length, wanted.length); index++) {
    const difference = (actual[index] ?? 0) - (wanted[index] ?? 0);
    if (difference !== 0) return difference > 0;
  }
  return true;
}
