import { mainSdkService } from '../../sdk/main-sdk-service';
import { callServer, requestHeaders } from '../../sdk/server-call';
import { API_BASE_URL } from '../../server-address';
import { chatErrorStatus, chatRestErrorOf } from './chat-rest-error';

export interface ChatRequest {
  readonly method: string;
  /** From the server's root, with its query. */
  readonly path: string;
  readonly body?: object;
  /** Names the failure when the server doesn't. */
  readonly fallback: string;
  /** For deletions: a 404 means that the work is done. */
  readonly mayBeGone?: boolean;
  readonly limitMs?: number;
  readonly isRepeatable?: boolean;
}

/** Ids come from pages, and must not be able to lead to another route. */
export function idSegment(id: string): string {
  if (['', '.', '..'].includes(id)) throw new Error('Invalid id');
  return encodeURIComponent(id);
}

/** Tags a path below the chat's base: chatPath`/messages/${id}/pin`. */
export const chatPath = (texts: TemplateStringsArray, ...ids: readonly string[]): string =>
  `/api/v2/chat${String.raw(texts, ...ids.map(idSegment))}`;

/** Sends one request as the signed-in user, and once more if the token had expired. */
export function chatRequest(request: ChatRequest): Promise<Response> {
  const { method, path, body, fallback, mayBeGone, limitMs, isRepeatable } = request;
  const attempt = async () => {
    // Read without waiting, so the account is still the one that the caller has just checked.
    const token = mainSdkService.getAuthToken();
    if (!token) throw new Error('User not authenticated');
    const init = {
      method,
      headers: requestHeaders(token),
      body: body && JSON.stringify(body),
      isRepeatable,
    };
    const response = await callServer(API_BASE_URL + path, init, limitMs);
    if (response.ok || (mayBeGone && response.status === 404)) return response;
    throw await chatRestErrorOf(response, fallback);
  };
  return mainSdkService.withAuthRetry(
    'Chat request',
    attempt,
    (error) => chatErrorStatus(error) === 401,
  );
}
