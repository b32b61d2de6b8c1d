function toNumbers(version: string): number[] {
  return version.split('.').map((part) => Number.parseInt(part, 10) || 0);
}

/** Compares dotted versions part by part; a missing part counts as 0, and a suffix such as "-rc1" is ignored. */
export function isVersionAtLeast(version: string | null | undefined, required: string): boolean {
  if (!version) return false;
  const actual = toNumbers(version);
  for (const [index, wanted] of toNumbers(required).entries()) {
    const part = actual[index] ?? 0;
    if (part !== wanted) return part > wanted;
  }
  return true;
}
