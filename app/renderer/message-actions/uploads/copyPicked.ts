import { isReadable } from './isReadable';

const MAX_COPIED_BYTES = 20 * 1024 * 1024;

/** The engine refuses a file that has been saved anew since it was picked. Only longer ones are still read from their place. */
export const isCopied = ({ size }: File): boolean => size <= MAX_COPIED_BYTES;

/** What was picked is what is sent. Nothing for a file that cannot be read. */
export async function copyPicked(file: File): Promise<File | undefined> {
  if (!(await isReadable(file))) return undefined;
  if (!isCopied(file)) return file;
  try {
    // A hundred may be picked at once: as a stream, they never lie in the page's memory whole.
    return new File([await new Response(file.stream()).blob()], file.name, file);
  } catch {
    return undefined;
  }
}
