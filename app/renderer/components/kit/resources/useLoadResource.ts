import { useEffect, useState } from 'react';
import { config } from '../../../core/config';
import { injector } from '../../../core/injector';
import { useEvent } from '../../islands';

/** What the kit needs of the page's HTTP client. */
export interface ResourceClient {
  get(url: string, options: { responseType: 'blob'; signal: AbortSignal }): Promise<{ data: Blob }>;
}

interface ResourceOptions {
  src?: string;
  client?: ResourceClient;
  onError?: () => void;
}

const baseClient = (): ResourceClient => injector.get('api.client.factory').baseInstance;

const onServer = (path: string) => (path.startsWith('/') ? config.APIHost + path : path);

/** Fetches a picture or a video through the page's client, and gives it an address that an element can show. */
export function useLoadResource({ src, client, onError }: ResourceOptions) {
  const [staticResourceUrl, setUrl] = useState<string>();
  const [loading, setLoading] = useState(true);

  const load = useEvent(async (path: string, signal: AbortSignal) => {
    const { data } = await (client ?? baseClient()).get(path, { responseType: 'blob', signal });
    if (signal.aborted) return;
    // The host examines foreign drawings on their way, and would not see one that is drawn from memory.
    setUrl(/svg/i.test(data.type) ? onServer(path) : URL.createObjectURL(data));
  });
  const reportFailure = useEvent((error: unknown) => {
    // As text: the client's error holds the request's headers, and with them the token.
    console.error('[useLoadResource] Failed to load resource', String(error));
    onError?.();
  });

  useEffect(() => {
    if (!src) return setLoading(false);
    const request = new AbortController();
    load(src, request.signal)
      .catch((error) => request.signal.aborted || reportFailure(error))
      .finally(() => setLoading(false));
    return () => request.abort();
  }, [src, load, reportFailure]);

  // An address keeps its data in memory until it is released.
  useEffect(() => (staticResourceUrl ? () => URL.revokeObjectURL(staticResourceUrl) : undefined), [staticResourceUrl]);

  return { staticResourceUrl, loading };
}
