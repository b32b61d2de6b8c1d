/*
 * Loads the server info with a query, feeds it to the store and hands the store's flags to the
 * components below through a strict context. Data goes one way, from query to store to context, so
 * readers of the hook never touch the query.
 */
import { useQuery } from '@tanstack/react-query';
import { type PropsWithChildren, useEffect } from 'react';
import { createStrictContext, useStrictContext } from '../../components/islands';
import { AvailabilityFeaturesStore, type FeaturesAvailability } from './AvailabilityFeaturesStore';
import { availabilityFeaturesQuery } from './queries';

export const availabilityFeaturesContext = createStrictContext<FeaturesAvailability>();

export function useAvailabilityFeatures(): FeaturesAvailability {
  return useStrictContext(availabilityFeaturesContext);
}

export function AvailabilityFeaturesProvider({ children }: PropsWithChildren) {
  const { data: serverInfo } = useQuery(availabilityFeaturesQuery);
  const flags = AvailabilityFeaturesStore.use.featuresAvailability();

  useEffect(() => {
    const { init, reset } = AvailabilityFeaturesStore.getState();
    if (serverInfo) init(serverInfo);
    // React runs this cleanup before the effect of a changed answer too, so the old server's flags
    // are gone before `init` sets new ones.
    return reset;
  }, [serverInfo]);

  return <availabilityFeaturesContext.Provider value={flags}>{children}</availabilityFeaturesContext.Provider>;
}
