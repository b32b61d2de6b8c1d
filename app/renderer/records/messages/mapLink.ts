import { buildSettings } from '../../../shared/buildSettings';
import type { LocationRecord } from './wire/MessageRecord';

/** Opens the point on the deployment's map page. */
export function mapLink({ lat, lng }: LocationRecord): string {
  return `${buildSettings.mapPageUrl}?q=loc:${Number(lat)},${Number(lng)}`;
}
