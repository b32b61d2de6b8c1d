/*
 * Probes, reads and writes files named by a path or a file URI. Each disk operation first has its
 * resource turned into a file URL, and failed reads and writes are rethrown with a prefix for the
 * operation and the original error as cause.
 */
import { createReadStream, existsSync, type ReadStream, readFileSync } from 'node:fs';
import { access, readFile } from 'node:fs/promises';
import { fileURLToPath, pathToFileURL } from 'node:url';
import { injectable } from '../container';
import { loggable } from '../logging/loggable';
import { writeFileAtomically } from './writeFileAtomically';

/** A file URI, or a path. */
type Resource = URL | string;

function failWith(prefix: string, cause: unknown): never {
  throw new Error(prefix + (cause instanceof Error ? cause.message : cause), { cause });
}

@injectable()
export class FileService {
  @loggable({ withArguments: true })
  async exists(resource: Resource): Promise<boolean> {
    // Any failed access counts as false, not only a missing file. A refused resource still
    // rejects, because validation throws before this chain begins.
    return access(this.validateResource(resource)).then(
      () => true,
      () => false,
    );
  }

  @loggable({ withArguments: true })
  existsSync(resource: Resource): boolean {
    return existsSync(this.validateResource(resource));
  }

  @loggable({ withArguments: true })
  async readFile(resource: Resource): Promise<Buffer> {
    return readFile(this.validateResource(resource)).catch((error) =>
      failWith('Error reading file asynchronously: ', error),
    );
  }

  @loggable({ withArguments: true })
  readFileSync(resource: Resource): Buffer {
    return this.attempt(resource, 'Error reading file synchronously: ', (path) => readFileSync(path));
  }

  @loggable({ withArguments: true })
  readFileStream(resource: Resource): ReadStream {
    // Only an error thrown while creating the stream gets the prefix; a missing file is reported
    // later, by the stream's own error event.
    return this.attempt(resource, 'Error reading file: ', (path) => createReadStream(path));
  }

  writeFileSync(resource: Resource, data: string | Uint8Array): void {
    this.attempt(resource, 'Error writing file synchronously: ', (path) => writeFileAtomically(path, data));
  }

  validateResource(resource: Resource): URL {
    if (typeof resource === 'string') return pathToFileURL(resource);
    if (resource instanceof URL && resource.protocol === 'file:') return resource;
    throw new Error(`Failed while trying to validate resource:\n ${JSON.stringify(resource)}`);
  }

  private attempt<Result>(resource: Resource, prefix: string, operation: (path: string) => Result): Result {
    // Validation stays outside the try, so a refusal keeps its own message without the prefix.
    const uri = this.validateResource(resource);
    try {
      return operation(fileURLToPath(uri));
    } catch (error) {
      return failWith(prefix, error);
    }
  }
}
