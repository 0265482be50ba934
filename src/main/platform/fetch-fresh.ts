/** For any proxy between here and the host; this process keeps no cache of its own. */
export const NO_CACHE = { 'Cache-Control': 'no-cache', Pragma: 'no-cache' } as const;

const MANIFEST_TIMEOUT_MS = 30_000;

/** A GET that bypasses caches and fails on any status but 2xx. */
export async function fetchFresh(url: string, signal?: AbortSignal): Promise<Response> {
  const response = await fetch(url, { headers: NO_CACHE, signal });
  if (!response.ok) throw new Error(`${response.status} ${response.statusText}`);
  return response;
}

export const fetchManifest = async (url: string): Promise<string> =>
  (await fetchFresh(url, AbortSignal.timeout(MANIFEST_TIMEOUT_MS))).text();
