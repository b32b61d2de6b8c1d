/** One result of a benchmark. `against` is its base line, measured in the same run and in the same unit. */
export interface Figure {
  name: string;
  value: number;
  unit: string;
  against: number;
}

export function median(samples: readonly number[]): number {
  const sorted = samples.toSorted((a, b) => a - b);
  return sorted[Math.floor(sorted.length / 2)] ?? Number.NaN;
}
