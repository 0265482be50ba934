import { logger } from '@main/logger';
import type { Protocol } from 'devtools-protocol';
import type { NavigationRequest, SchemeResponse } from '../../desktop';
import { APP_ORIGIN } from '../../page-address';
import type { DevToolsSession } from '../browser/devtools-connection';
import { fetchMediaFromTwin } from '../page-scripts/media-fetch';
import type { LocalResponses } from './local-responses';
import { MEDIA_PREFIXES, MEDIA_REQUESTS } from './media-addresses';

type Paused = Protocol.Fetch.RequestPausedEvent;

export interface NetworkRules {
  /** Null for pages that are not ours: they reach none of the application's addresses. */
  readonly localResponses: LocalResponses | null;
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
  const own = localResponses ? [`${APP_ORIGIN}/*`, ...MEDIA_REQUESTS] : [];
  session.on('Fetch.requestPaused', async (paused) => {
    const { requestId } = paused;
    const mainDocument = paused.resourceType === 'Document' && paused.frameId === mainFrame;
    if (paused.responseStatusCode !== undefined) {
      if (mainDocument) onDocumentStatus(paused.responseStatusCode);
      session.attempt('Fetch.continueRequest', { requestId });
    } else if (mainDocument && !mayNavigate(navigationOf(paused))) {
      // An aborted navigation leaves the page where it is.
      session.attempt('Fetch.failRequest', { requestId, errorReason: 'Aborted' });
    } else {
      const response = localResponses ? await responseOrFailure(localResponses, paused) : null;
      if (!response) return session.attempt('Fetch.continueRequest', { requestId });
      if (mainDocument) onDocumentStatus(response.status);
      await fulfil(session, requestId, response);
    }
  });
  if (localResponses) {
    // No content policy applies to what a page sends by way of a call.
    const source = `delete window.RTCPeerConnection;
      delete window.webkitRTCPeerConnection;
      (${fetchMediaFromTwin})(...${JSON.stringify(MEDIA_PREFIXES)})`;
    session.attempt('Page.addScriptToEvaluateOnNewDocument', { source });
  }
  await session.send('Fetch.enable', {
    patterns: [
      ...own.map((urlPattern) => ({ urlPattern })),
      anyDocument,
      ...(localResponses ? [] : [{ ...anyDocument, requestStage: 'Response' as const }]),
    ],
  });
}

function navigationOf({ request, redirectedRequestId }: Paused): NavigationRequest {
  const url = request.url + (request.urlFragment ?? '');
  return { url, kind: redirectedRequestId ? 'redirect' : 'navigation' };
}

async function responseOrFailure(
  localResponses: LocalResponses,
  paused: Paused,
): Promise<SchemeResponse | null> {
  const { url, headers } = paused.request;
  try {
    return await localResponses.respondTo({ url, headers });
  } catch (error) {
    logger.warn('[Desktop] A local address could not be answered:', error);
    return { status: 500, headers: {}, body: null };
  }
}

async function fulfil(session: DevToolsSession, requestId: string, response: SchemeResponse) {
  const body = await wholeBody(response.body).catch(() => null);
  session.attempt('Fetch.fulfillRequest', {
    requestId,
    responseCode: body ? response.status : 500,
    responseHeaders: Object.entries(response.headers).map(([name, value]) => ({ name, value })),
    body: body?.toString('base64') ?? '',
  });
}

async function wholeBody(body: SchemeResponse['body']): Promise<Buffer> {
  if (body === null) return Buffer.alloc(0);
  if (body instanceof Uint8Array) return Buffer.from(body.buffer, body.byteOffset, body.length);
  const chunks: Buffer[] = [];
  for await (const chunk of body) chunks.push(Buffer.from(chunk));
  return Buffer.concat(chunks);
}
