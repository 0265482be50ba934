/*
 * Answers requests for the application's own pages from the packaged files and for cached media
 * from one registered handler. A media request takes two rounds: the pages' address is redirected
 * to its twin, and the twin's request is mapped back, so the handler sees the address that the
 * page used. Null leaves the request to the caller.
 */
import type { Release } from '@shared/core/release';
import type { SchemeHandler, SchemeResponse } from '../../desktop';
import { APP_ORIGIN } from '../../page-address';
import { limitRange, MEDIA_SCHEME, mediaAddress, mediaTwin } from './media-addresses';
import { htmlResponse, pageFileResponse } from './page-files';
import { QUESTION_ADDRESS, questionPage } from './question-page';

type LocalRequest = Parameters<SchemeHandler>[0];

/** Serves the addresses that exist only inside the application: its pages and cached media. */
export class LocalResponses {
  #media: SchemeHandler | null = null;

  /** `root` holds the packaged pages. */
  constructor(private readonly root: string) {}

  /**
   * One handler at a time: a second registration throws until the first has been released.
   */
  registerScheme(scheme: string, handler: SchemeHandler): Release {
    if (`${scheme}:` !== MEDIA_SCHEME) throw new Error(`Pages may not load from "${scheme}:"`);
    if (this.#media) throw new Error(`Scheme "${scheme}" has a handler`);
    this.#media = handler;
    return () => {
      this.#media = null;
    };
  }

  /** Null for an external address. */
  async respondTo({ url, headers }: LocalRequest): Promise<SchemeResponse | null> {
    if (url === QUESTION_ADDRESS) return htmlResponse(questionPage);
    if (url.startsWith(`${APP_ORIGIN}/`)) return pageFileResponse(this.root, url);
    const twin = mediaTwin(url);
    if (twin) return { status: 307, headers: { Location: twin }, body: null };
    const address = mediaAddress(url);
    return address ? this.#mediaResponse({ url: address, headers }) : null;
  }

  async #mediaResponse({ url, headers }: LocalRequest): Promise<SchemeResponse> {
    if (!this.#media) return { status: 404, headers: {}, body: null };
    // The twin is on another origin than the pages, so without this header their scripts could not
    // read the media.
    const readable = { 'Access-Control-Allow-Origin': APP_ORIGIN };
    // A suffix range isn't a safelisted header value, so the browser sends a preflight request.
    if (new Headers(headers).has('Access-Control-Request-Method')) {
      const allowed = { ...readable, 'Access-Control-Allow-Headers': 'Range' };
      return { status: 204, headers: allowed, body: null };
    }
    // Header names may come in any case. `bytes=100-` goes to the handler as `bytes=100-2097251`,
    // which is at most 2 MiB.
    const limited = Object.fromEntries(
      Object.entries(headers).map(([name, value]) =>
        name.toLowerCase() === 'range' ? [name, limitRange(value)] : [name, value],
      ),
    );
    const response = await this.#media({ url, headers: limited });
    // Spread last, so that this header wins over one of the same name from the handler.
    return { ...response, headers: { ...response.headers, ...readable } };
  }
}
