import { buildSettings } from '../../../shared/buildSettings';
import type { MessageLocation } from './wire/MessageRecord';

/** Opens the point on the deployment's map page. */
export function mapLink({ lat, lng }: MessageLocation): string {
  return `${buildSettings.mapPageUrl}?q=loc:${Number(lat)},${Number(lng)}`;
}
