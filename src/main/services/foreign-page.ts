/** A hotspot's, a proxy's or a gateway's: the server itself sends this process no pages. */
export const isPage = ({ headers }: Pick<Response, 'headers'>): boolean =>
  /^text\/html\b/i.test(headers.get('Content-Type') ?? '');

/** To the user and to the reports the same as a lost connection, which some know by its message. */
class InterceptedRequestError extends Error {
  override readonly name = 'InterceptedRequestError';
  readonly code = 'ENETUNREACH';

  constructor() {
    super('The network sent a page of its own in place of the response (ENETUNREACH)');
  }
}

/** "Network Authentication Required": by its definition never the server's own. */
const SIGN_IN_FIRST = 511;

/**
 * Passes a response on. A hotspot answers every request with its sign-in page, most with a status of
 * success, and nothing has reached the server.
 */
export function refusePage(response: Response): Response {
  if (response.status !== SIGN_IN_FIRST && !(response.ok && isPage(response))) return response;
  response.body?.cancel().catch(() => undefined);
  throw new InterceptedRequestError();
}
