/*
 * Defines how the server info and the switchable system features are fetched, cached and reshaped
 * for components. Each query passes its abort signal to the API and unwraps the body, and the
 * feature list is reduced to two booleans.
 */
import { queryOptions, useQuery } from '@tanstack/react-query';
import { webApiHolder } from '../rest';
import { type FeatureDto, FeatureName, type ServerInfo } from './schemas';
import { systemApi } from './systemApi';

interface SystemFeatures {
  isDocumentsEnabled: boolean;
  isTelephonyEnabled: boolean;
}

export function transformToServerInfoDto(serverInfo: ServerInfo): ServerInfo {
  return serverInfo;
}

export function transformSystemFeaturesDtoToSystemFeatures(features: FeatureDto[]): SystemFeatures {
  // An entry that is switched off is passed over, so it counts the same as a missing one.
  // Telephony must then also have a nonzero `available`.
  const enabled = (wanted: string) => features.find(({ name, enabled }) => name === wanted && enabled !== 0);
  return {
    isDocumentsEnabled: Boolean(enabled(FeatureName.NERLO_DOCUMENTS)),
    isTelephonyEnabled: Boolean(enabled(FeatureName.TELEPHONY)?.available),
  };
}

/**
 * With both times infinite the answer neither goes stale nor is dropped when unused, so it takes a
 * cleared or invalidated cache to ask again.
 */
export const availabilityFeaturesQuery = queryOptions({
  queryKey: ['availability-features'],
  queryFn: async ({ signal }) => {
    // The component root mounts before the start-up has pointed the page at its server.
    await webApiHolder.waitUntilReady();
    return transformToServerInfoDto((await systemApi.serverInfoQuery({ signal })).data);
  },
  staleTime: Number.POSITIVE_INFINITY,
  gcTime: Number.POSITIVE_INFINITY,
});

const baseKey = 'system-feature';

export const systemFeatureQueries = {
  baseKey,
  featuresQuery: () =>
    queryOptions({
      queryKey: [baseKey],
      queryFn: async ({ signal }) =>
        transformSystemFeaturesDtoToSystemFeatures((await systemApi.featuresQuery({ signal })).data),
    }),
};

/**
 * One shared object, so that renders without data get the same reference.
 */
const NO_FEATURES = transformSystemFeaturesDtoToSystemFeatures([]);

/** Everything is off until the server has answered. */
export function useSystemFeatures(options?: { enabled?: boolean }): SystemFeatures {
  return useQuery({ ...systemFeatureQueries.featuresQuery(), ...options }).data ?? NO_FEATURES;
}
