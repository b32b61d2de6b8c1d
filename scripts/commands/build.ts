/*
 * Builds the application, for release if the arguments include `release`, and prints its folder.
 */
import { relative } from 'node:path';
import { buildApplication } from '../build/buildApplication';

export default async function build(args: string[]): Promise<void> {
  const folder = await buildApplication(args.includes('release') ? 'release' : 'local');
  console.log(`The application is in ${relative('.', folder)}.`);
}
