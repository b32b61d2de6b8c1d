/*
 * Tries the presets one after another and returns the first that holds, so their order is their
 * priority. tryPreset() has three outcomes: a preset ends the search, undefined passes on quietly,
 * and an error is logged before the next one is tried. An abort ends the whole search with
 * undefined.
 */
import type { AutoLoginMethod, AutoLoginMethodType } from '../../../shared/records';
import { parseServerAddress } from '../../../shared/serverAddress';
import { log } from '../../core/logging';
import { checkOrganization, checkServer, checkSingleOrganization } from './serverChecks';

/**
 * Also serves as the list of supported types: a type that is not a key here is logged and skipped.
 */
const NAMES_ORGANIZATION: Record<AutoLoginMethodType, boolean> = {
  'by-config-file-with-server-and-organization': true,
  'by-environment-variables-with-server-and-organization': true,
  'by-config-file-with-server-with-single-organization': false,
  'by-environment-variables-with-server-with-single-organization': false,
};

/** The first of the administrator's presets that its server confirms, with the address as it is to be stored. */
export async function findWorkingPreset(
  methods: AutoLoginMethod[],
  signal: AbortSignal,
): Promise<AutoLoginMethod | undefined> {
  for (const method of methods) {
    if (!Object.hasOwn(NAMES_ORGANIZATION, method.type)) {
      log.error(`Unsupported auto login method: "${method.type}"`);
      continue;
    }
    try {
      const preset = await tryPreset(method, signal);
      if (preset) return preset;
    } catch (error) {
      if (signal.aborted) return undefined;
      log.error(String(error));
    }
  }
  return undefined;
}

async function tryPreset(method: AutoLoginMethod, signal: AbortSignal): Promise<AutoLoginMethod | undefined> {
  const { type, organization = '' } = method;
  const server = parseServerAddress(method.server);
  if (!server) throw new Error(`${type}: the server is no web address`);
  // Such a preset needs only a server that answers. An organization given with it is dropped from
  // the result.
  if (!NAMES_ORGANIZATION[type]) {
    await checkServer(server, signal);
    return { type, server };
  }

  const serverCheck = checkServer(server, signal);
  const singleOrganizationCheck = checkSingleOrganization(server, signal);
  const organizationCheck = checkOrganization(server, organization, signal);
  // Started together and taken in order: the failure of one that nobody waits for any more must not go unhandled.
  void Promise.allSettled([singleOrganizationCheck, organizationCheck]);

  await serverCheck;
  // A server with a single organization does not suit a preset that names one, so the search goes
  // on, whatever the organization check says.
  if (await singleOrganizationCheck) {
    console.info('Single organization detected');
    return undefined;
  }
  await organizationCheck;
  return { type, server, organization };
}
