export {
  AvailabilityFeaturesProvider,
  availabilityFeaturesContext,
  useAvailabilityFeatures,
} from './AvailabilityFeaturesProvider';
export { AvailabilityFeaturesStore, type FeaturesAvailability } from './AvailabilityFeaturesStore';
export { availabilityFeaturesQuery, type SystemFeatures, systemFeatureQueries, useSystemFeatures } from './queries';
export { FeatureName, type ServerInfo } from './schemas';
export { systemApi } from './systemApi';
