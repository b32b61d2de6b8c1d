const PLACEHOLDER = /%n/g;

type PlaceholderValue = string | number | null | undefined;

export type PlaceholderValues = PlaceholderValue | readonly PlaceholderValue[];

function asList(values: PlaceholderValues): readonly PlaceholderValue[] {
  return typeof values === 'object' && values !== null ? values : [values];
}

export function countPlaceholders(text: string): number {
  return text.match(PLACEHOLDER)?.length ?? 0;
}

/** Fills from left to right in one pass, so that a "%n" or "$&" inside a file or chat name stays as it is. */
export function fillPlaceholders(text: string, values: PlaceholderValues): string {
  const remaining = [...asList(values)];
  return text.replace(PLACEHOLDER, (placeholder) => (remaining.length ? String(remaining.shift() ?? '') : placeholder));
}

/** Leaves the text untouched unless there is exactly one value for each placeholder. */
export function fillAllPlaceholders(text: string, values: PlaceholderValues): string {
  return asList(values).length === countPlaceholders(text) ? fillPlaceholders(text, values) : text;
}
