import { ApiValidationError } from '../../../connection/http';

export type Answer<Data> = Promise<{ data: Data }>;

/** Reads an answer that passed its schema with `read`, and one that did not with `readUnchecked`. */
export async function readAnswer<Data, Result>(
  answer: Answer<Data>,
  read: (data: Data) => Result,
  readUnchecked: (data: Data) => Result,
): Promise<Result> {
  try {
    return read((await answer).data);
  } catch (error) {
    if (error instanceof ApiValidationError && error.response?.data) return readUnchecked(error.response.data as Data);
    throw error;
  }
}

/** A kind of message, entity or reaction that this version has not heard of. */
export function isAboutKind(issue: { path: readonly PropertyKey[] }): boolean {
  return issue.path.includes('type');
}
