/*
 * Pauses a page's requests inside the browser and decides for each whether the application answers
 * it, the network gets it or it is aborted. Documents are paused on every page; the application's
 * own addresses and the media requests only where `localResponses` is given. Local answers are
 * encoded in full before they are handed over, and a served main document starts the encoding of
 * its assets, which later requests then pick up from a shared map.
 */
import { logger } from '@main/logger';
import type { Protocol } from 'devtools-protocol';
import type { NavigationRequest, SchemeResponse } from '../../desktop';
import { APP_ORIGIN } from '../../page-address';
import type { DevToolsSession } from '../browser/devtools-connection';
import { fetchMediaFromTwin } from '../page-scripts/media-fetch';
import type { LocalResponses } from './local-responses';
import { MEDIA_PREFIXES, MEDIA_REQUESTS } from './media-addresses';

type Paused = Protocol.Fetch.RequestPausedEvent;
type LocalRequest = Parameters<LocalResponses['respondTo']>[0];

export interface NetworkRules {
  /** Null for pages that are not ours: they reach none of the application's addresses. */
  readonly localResponses: LocalResponses | null;
  /**
   * Asked only about documents of the main frame; those of inner frames pass without it.
   */
  readonly mayNavigate: (request: NavigationRequest) => boolean;
  readonly onDocumentStatus: (status: number) => void;
}

const anyDocument = { urlPattern: '*', resourceType: 'Document' } as const;

/**
 * Sits between a page and the network: serves the application's own addresses and lets the main
 * frame navigate only where allowed.
 */
export async function controlNetwork(
  session: DevToolsSession,
  mainFrame: string,
  { localResponses, mayNavigate, onDocumentStatus }: NetworkRules,
): Promise<void> {
  // Keyed by full URL. It holds promises, so a request that comes while its file is still being
  // encoded joins that work.
  const ahead = new Map<string, ReturnType<typeof encodedResponse>>();
  const own = localResponses ? [`${APP_ORIGIN}/*`, ...MEDIA_REQUESTS] : [];
  session.on('Fetch.requestPaused', async (paused) => {
    const { requestId } = paused;
    const mainDocument = paused.resourceType === 'Document' && paused.frameId === mainFrame;
    // A status code means that the response has arrived, so this request was already let through
    // once and only its status is of interest.
    if (paused.responseStatusCode !== undefined) {
      if (mainDocument) onDocumentStatus(paused.responseStatusCode);
      session.attempt('Fetch.continueRequest', { requestId });
    } else if (mainDocument && !mayNavigate(navigationOf(paused))) {
      // An aborted navigation leaves the page where it is.
      session.attempt('Fetch.failRequest', { requestId, errorReason: 'Aborted' });
    } else {
      const { url } = paused.request;
      const response =
        localResponses &&
        (await (ahead.get(url) ?? encodedResponse(localResponses, paused.request)));
      ahead.delete(url);
      if (!response) return session.attempt('Fetch.continueRequest', { requestId });
      const { status: responseCode, headers, body, encoded } = response;
      if (mainDocument) onDocumentStatus(responseCode);
      const responseHeaders = Object.entries(headers).map(([name, value]) => ({ name, value }));
      session.fulfil({ requestId, responseCode, responseHeaders }, encoded);
      // The text of a failed answer is "null", which names no assets.
      if (!mainDocument) return;
      // Encoded while the browser still reads the page: afterwards the page would wait for it.
      for (const [file] of String(body).matchAll(/\.\/assets\/[^"]+/g)) {
        // For a document at `/renderer/index.html`, `./assets/a.js` becomes
        // `/renderer/assets/a.js` on the same origin: the key under which the page's own request
        // looks it up.
        const request = { url: new URL(file, url).href, headers: {} };
        ahead.set(request.url, encodedResponse(localResponses, request));
      }
    }
  });
  if (localResponses) {
    // No content policy applies to what a page sends by way of a call.
    const source = `delete window.RTCPeerConnection;
      delete window.webkitRTCPeerConnection;
      (${fetchMediaFromTwin})(...${JSON.stringify(MEDIA_PREFIXES)})`;
    session.attempt('Page.addScriptToEvaluateOnNewDocument', { source });
  }
  // Comes after the handler is registered, because a paused request waits until somebody answers
  // it. The response stage is needed only without local responses; otherwise the status is known
  // from the answer itself.
  await session.send('Fetch.enable', {
    patterns: [
      ...own.map((urlPattern) => ({ urlPattern })),
      anyDocument,
      ...(localResponses ? [] : [{ ...anyDocument, requestStage: 'Response' as const }]),
    ],
  });
}

/**
 * The protocol delivers the fragment apart from the URL, so it is joined on again before the rules
 * see the address.
 */
function navigationOf({ request, redirectedRequestId }: Paused): NavigationRequest {
  const url = request.url + (request.urlFragment ?? '');
  return { url, kind: redirectedRequestId ? 'redirect' : 'navigation' };
}

/** `encoded` is the body in Base64. */
async function encodedResponse(localResponses: LocalResponses, { url, headers }: LocalRequest) {
  try {
    const response = await localResponses.respondTo({ url, headers });
    if (!response) return null;
    const body = await wholeBody(response.body);
    // Base64 is plain ASCII, so `latin1` writes one byte per character: 3 bytes of body become 4
    // here.
    return { ...response, body, encoded: Buffer.from(body.toString('base64'), 'latin1') };
  } catch (error) {
    logger.warn('[Desktop] A local address could not be answered:', error);
    // An answer even on failure: a rejection would leave the request paused, and nobody awaits the
    // promises made ahead of time.
    return { status: 500, headers: {}, body: null, encoded: Buffer.alloc(0) };
  }
}

async function wholeBody(body: SchemeResponse['body']): Promise<Buffer> {
  if (body === null) return Buffer.alloc(0);
  // Offset and length matter, since the array may be a window onto a larger buffer. The bytes are
  // shared, not copied.
  if (body instanceof Uint8Array) return Buffer.from(body.buffer, body.byteOffset, body.length);
  const chunks: Buffer[] = [];
  for await (const chunk of body) chunks.push(Buffer.from(chunk));
  return Buffer.concat(chunks);
}
