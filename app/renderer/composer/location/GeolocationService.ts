import { log } from '../../core/logging';
import { type LatLng, mapServices } from '../../records/messages';

const DEVICE_OPTIONS = { timeout: 30_000, enableHighAccuracy: true, maximumAge: 75_000 };
const ESTIMATE_LIMIT_MS = 2000;
export const FALLBACK_POINT = { lat: 55.753595, lng: 37.621031 };

/** Not through the page's clients: these are other people's services, which must see no token. */
async function ask(address: string | undefined, signal?: AbortSignal): Promise<Response> {
  if (!address) throw new Error('No such service is set');
  const response = await fetch(address, { signal, credentials: 'omit', referrerPolicy: 'origin' });
  if (!response.ok) throw new Error(`Status ${response.status}`);
  return response;
}

async function askDevice(): Promise<LatLng> {
  const { coords } = await new Promise<GeolocationPosition>((resolve, reject) =>
    navigator.geolocation.getCurrentPosition(resolve, reject, DEVICE_OPTIONS),
  );
  return { lat: coords.latitude, lng: coords.longitude };
}

/** The answer is written as a call. Its argument is read as data, and nothing is run. */
async function estimateFromNetwork(): Promise<LatLng> {
  const response = await ask(mapServices.ipPosition(), AbortSignal.timeout(ESTIMATE_LIMIT_MS));
  const [, argument = ''] = /^\s*callback\((.*)\);?\s*$/s.exec(await response.text()) ?? [];
  const { latitude, longitude } = JSON.parse(argument);
  const [lat, lng] = [Number.parseFloat(latitude), Number.parseFloat(longitude)];
  if (!(Math.abs(lat) <= 90 && Math.abs(lng) <= 180)) throw new Error('No position in the answer');
  return { lat, lng };
}

export const GeolocationService = {
  getLocation(): Promise<LatLng> {
    return askDevice()
      .catch(estimateFromNetwork)
      .catch((error) => {
        log.warn('The position could not be found', String(error));
        return FALLBACK_POINT;
      });
  },

  async getLocationNameByCoordinates(
    latLng: LatLng,
    signal?: AbortSignal,
  ): Promise<{ address: string; latLng: LatLng }> {
    const answer = await (await ask(mapServices.reverseGeocoding(latLng), signal)).json();
    const { state, city, road, house_number } = answer.address ?? {};
    const parts = [state, city, road, house_number].filter(Boolean);
    // The two blanks at the end are what other clients send, too.
    return { address: parts.length > 0 ? `${parts.join(', ')}  ` : '', latLng };
  },
};
