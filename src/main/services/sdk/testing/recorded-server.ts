/*
 * Replaces the global `fetch` through Vitest and hands back a live array, to which each call adds
 * its request before it is answered.
 */
import { vi } from 'vitest';

export interface RecordedRequest {
  readonly method: string;
  readonly url: string;
  readonly headers: Headers;
  readonly body: unknown;
}

export const jsonResponse = (body: unknown, status = 200, headers?: HeadersInit): Response =>
  new Response(JSON.stringify(body), { status, headers });

/** A fake network: returns the responses in order and records the requests. */
export function recordServer(...responses: Response[]): RecordedRequest[] {
  const requests: RecordedRequest[] = [];
  vi.stubGlobal('fetch', async (url: string, init: RequestInit) => {
    requests.push({
      method: init.method ?? 'GET',
      url,
      headers: new Headers(init.headers),
      body: typeof init.body === 'string' ? JSON.parse(init.body) : undefined,
    });
    // A body can be read only once, so each call after the given responses run out gets a newly
    // built one.
    return responses.shift() ?? jsonResponse({ data: [] });
  });
  return requests;
}
