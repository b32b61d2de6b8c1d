/*
 * Builds the package, for release if the arguments include `release`, and prints where it lies.
 */
import { relative } from 'node:path';
import { buildPackage } from '../package/buildPackage';

export default async function makePackage(args: string[]): Promise<void> {
  const file = await buildPackage(args.includes('release') ? 'release' : 'local');
  console.log(`The package is ${relative('.', file)}; the update feed lies beside it.`);
}
