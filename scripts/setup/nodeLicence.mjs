import { existsSync } from 'node:fs';
import { join } from 'node:path';

const PLACES = ['LICENSE', 'share/doc/nodejs/LICENSE', 'share/doc/node/LICENSE', 'share/doc/nodejs/copyright'];

/** That of the Node.js that runs this command. None where it could not run alone on another machine. */
export function findNodeLicence() {
  if (Reflect.get(process.config.variables, 'node_shared')) return undefined;
  return PLACES.map((path) => join(process.execPath, '../..', path)).find(existsSync);
}
