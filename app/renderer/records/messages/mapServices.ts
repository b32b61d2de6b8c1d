import { buildSettings } from '../../../shared/buildSettings';
import { config, withoutLastSlash } from '../../core/config';

export interface LatLng {
  lat: number;
  lng: number;
}

const STYLE_PATH = '/styles/v1/mapbox/streets-v11';

/** Nothing while the deployment names no such service. A setting that begins with "/" lies on the messaging server. */
function addressAt(service: string | undefined, path: string): string | undefined {
  if (!service) return undefined;
  return (service.startsWith('/') ? withoutLastSlash(config.APIHost) : '') + withoutLastSlash(service) + path;
}

const tokenQuery = () => `access_token=${encodeURIComponent(buildSettings.maps.accessToken ?? '')}`;

/** Never with an exponent, and never anything but a number: points come from other people. */
const plain = (degrees: number) =>
  Number(degrees).toLocaleString('en-US', { useGrouping: false, maximumFractionDigits: 15 });

export const mapServices = {
  /** The picture of a shared place. */
  staticMap({ lat, lng }: LatLng, markerColor = '000000'): string | undefined {
    const point = `${plain(lng)},${plain(lat)}`;
    const query = `logo=false&attribution=false&${tokenQuery()}`;
    const path = `${STYLE_PATH}/static/pin-s+${markerColor}(${point})/${point},15/600x300@2x?${query}`;
    return addressAt(buildSettings.maps.url, path);
  },

  /** With the placeholders {z}, {x} and {y}. */
  tiles: () => addressAt(buildSettings.maps.url, `${STYLE_PATH}/tiles/{z}/{x}/{y}?${tokenQuery()}`),

  reverseGeocoding: ({ lat, lng }: LatLng) =>
    addressAt(buildSettings.maps.geocodingUrl, `/reverse?format=jsonv2&lat=${plain(lat)}&lon=${plain(lng)}`),

  ipPosition: () => addressAt(buildSettings.maps.ipPositionUrl, '/jsonp?callback=callback'),
};
