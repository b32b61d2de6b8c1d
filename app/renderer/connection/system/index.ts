export { AvailabilityFeaturesProvider, useAvailabilityFeatures } from './AvailabilityFeaturesProvider';
export { AvailabilityFeaturesStore } from './AvailabilityFeaturesStore';
export { availabilityFeaturesQuery, systemFeatureQueries, useSystemFeatures } from './queries';
export type { ServerInfo } from './schemas';
export { systemApi } from './systemApi';
