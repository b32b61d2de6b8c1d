/*
 * Opens the messenger as a local build, passing on what `profileOption` leaves of the arguments.
 */
import { openMessenger } from '../openMessenger';
import { profileOption } from '../profileOption';

export default function start(args: string[]): Promise<never> {
  const { appDataFolder, otherArgs } = profileOption(args);
  return openMessenger('local', { hostArgs: otherArgs, appDataFolder });
}
