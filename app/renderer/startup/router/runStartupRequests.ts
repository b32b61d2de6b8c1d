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

/** Without the server's version the chats would lack half their tools. All else can join a page that shows already. */
const PATIENCE_MS = 3000;

/**
 * Asks what the signed-in page needs to know of its server. Ends when all have answered, or at the first failure. An answer
 * that the page has not waited for is taken in when it comes.
 */
export async function runStartupRequests(requests: Requests): Promise<void> {
  // The components' own copy of the server's version. The page root gave up asking if the server was away.
  const { queryKey } = availabilityFeaturesQuery;
  void queryClient.refetchQueries({ queryKey, predicate: ({ state }) => state.status === 'error' });
  try {
    // Dropped with the others: the flow of a route that was left, or of a session that has ended, must not go on.
    const patienceEnds = requests.send<void>((end) => {
      const timer = setTimeout(end, PATIENCE_MS);
      return { abort: () => clearTimeout(timer) };
    });
    const rest = Promise.all([loadConferenceService(requests), loadFeatures(requests)]);
    await Promise.all([loadSystemInfo(requests), Promise.race([rest, patienceEnds])]);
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
