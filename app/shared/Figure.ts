/** One result of a benchmark. `against` is its base line, measured in the same run and in the same unit. */
export interface Figure {
  name: string;
  value: number;
  unit: string;
  against: number;
  /** The bound on `value / against`. A bound in the figure's own unit is written as `against`, with the limit 1. */
  limit?: number;
}

export function median(samples: readonly number[]): number {
  const sorted = samples.toSorted((a, b) => a - b);
  return sorted[Math.floor(sorted.length / 2)] ?? Number.NaN;
}
