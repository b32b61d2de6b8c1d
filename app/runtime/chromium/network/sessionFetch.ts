import type { FetchOptions } from './requestInBrowser';

const MAX_REDIRECTS = 20;

/** The caller's headers stay with the first origin. */
export async function sessionFetch(
  request: (url: URL, options: FetchOptions) => Promise<Response>,
  address: string,
  { signal, headers }: FetchOptions = {},
): Promise<Response> {
  let url = new URL(address);
  const { origin } = url;
  for (let redirects = 0; redirects <= MAX_REDIRECTS; redirects++) {
    // The browser would hand out the user's own files, too.
    if (!/^https?:$/.test(url.protocol)) throw new Error(`Nothing is fetched by "${url.protocol}"`);
    const answer = await request(url, { signal, headers: url.origin === origin ? headers : {} });
    const location = answer.headers.get('location');
    if (!location || ![301, 302, 303, 307, 308].includes(answer.status)) return answer;
    url = new URL(location, url);
  }
  throw new Error('Too many redirects');
}
