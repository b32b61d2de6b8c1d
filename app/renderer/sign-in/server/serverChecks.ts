import { REQUEST_TIMEOUT_MS } from '../../connection/rest';
import { ENDPOINT_CONFIG } from '../../core/config';

/** Past the REST layers, which belong to the current server: the one that is being tried gets no token. */
async function check(label: string, server: string, path: string, signal: AbortSignal): Promise<unknown> {
  const response = await fetch(server + path, {
    mode: 'cors',
    cache: 'no-store',
    signal: AbortSignal.any([signal, AbortSignal.timeout(REQUEST_TIMEOUT_MS)]),
  });
  if (!response.ok) throw new Error(`${label} - Network response was not ok`);
  return response.json();
}

export async function checkServer(server: string, signal: AbortSignal): Promise<void> {
  await check('checkServer', server, `/api/v2${ENDPOINT_CONFIG.TEST}`, signal);
}

/** Answers whether the server has a single organisation. */
export async function checkSingleOrganization(server: string, signal: AbortSignal): Promise<boolean> {
  const features = await check('checkSingleOrganization', server, `/api${ENDPOINT_CONFIG.FEATURE}`, signal);
  return Array.isArray(features) && features.some((feature) => feature?.name === 'singleorg' && feature.enabled);
}

export async function checkOrganization(server: string, name: string, signal: AbortSignal): Promise<void> {
  const path = `/api/v2${ENDPOINT_CONFIG.TEST}organization?name=${encodeURIComponent(name)}`;
  await check('checkOrganization', server, path, signal);
}
