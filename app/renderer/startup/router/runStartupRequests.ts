import { queryClient } from '../../connection/query';
import { userApiService } from '../../connection/rest';
import { availabilityFeaturesQuery } from '../../connection/system';
import {
  appStateManager,
  type FeatureEntry,
  type SuiteSettings,
  type SystemInfoEntry,
  type VeskoInfo,
} from '../../core/app-state';
import { isSuiteUser } from '../../documents';
import { DocumentService } from '../../records/documents';
import type { Requests } from './Requests';

/** Asks what the signed-in page needs to know of its server. Ends when all have answered, or at the first failure. */
export async function runStartupRequests(requests: Requests): Promise<void> {
  // The components' own copy of the server's version. The page root gave up asking if the server was away.
  const { queryKey } = availabilityFeaturesQuery;
  void queryClient.refetchQueries({ queryKey, predicate: ({ state }) => state.status === 'error' });
  try {
    await Promise.all([loadConferenceService(requests), loadSystemInfo(requests), loadFeatures(requests)]);
  } catch {
    // The page opens all the same: what is unknown keeps its gate closed, and the REST layer has logged the failure.
  }
}

async function loadConferenceService(requests: Requests): Promise<void> {
  appStateManager.updateVeskoConfig(await requests.send<VeskoInfo>((...on) => userApiService.veskoInfo(...on)));
}

async function loadSystemInfo(requests: Requests): Promise<void> {
  if (appStateManager.getSpecifiedSystemInfo()) return;
  appStateManager.setSystemInfo(await requests.send<SystemInfoEntry[]>((...on) => userApiService.systemInfo(...on)));
}

async function loadFeatures(requests: Requests): Promise<void> {
  appStateManager.setFeaturesInfo(await requests.send<FeatureEntry[]>((...on) => userApiService.featuresInfo(...on)));
  if (!isSuiteUser() || !appStateManager.getNerloDocuments()?.enabled) return;
  appStateManager.setNerloModules(await requests.send<SuiteSettings>((...on) => DocumentService.getSettings(...on)));
}
