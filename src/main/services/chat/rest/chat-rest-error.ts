import { asRecord, isFiniteNumber, isText } from '@shared/core/guards';
import { serverRetryAfterMs } from '../../sdk/retry-delay';

/** The server puts the codes of its chat rules where the message belongs. */
const MACHINE_CODE = /^[a-z]+\/[a-z][a-z0-9]*(?:_[a-z0-9]+)*$/;

/** A 401 that outlasts a token refresh says nothing against the operation itself. */
const isTransientStatus = (status: number): boolean =>
  status === 401 || status === 408 || status === 429 || status >= 500;

/** The server responded with a refusal. Without a response, errors have no `status`. */
export class ChatRestError extends Error {
  override readonly name = 'ChatRestError';
  readonly transient: boolean;

  constructor(
    message: string,
    readonly status: number,
    readonly code?: string,
    readonly retryAfterMs?: number,
  ) {
    super(message);
    this.transient = isTransientStatus(status);
  }
}

/** `fallback` is used, followed by the status, when the body has no message. */
export async function chatRestErrorOf(
  response: Response,
  fallback: string,
): Promise<ChatRestError> {
  const body = asRecord(await response.json().catch(() => null));
  const nested = asRecord(body.error);
  const message = [body.message, body.error, nested.message].find(isText);
  const code = [body.code, nested.code].find(isText) ?? message?.match(MACHINE_CODE)?.[0];
  return new ChatRestError(
    message ?? `${fallback}: ${response.status}`,
    response.status,
    code,
    serverRetryAfterMs(response) ?? undefined,
  );
}

export function chatErrorStatus(error: unknown): number | undefined {
  const { status } = asRecord(error);
  return isFiniteNumber(status) ? status : undefined;
}

export const isTransientChatError = (error: unknown): boolean =>
  chatErrorStatus(error) === undefined || asRecord(error).transient === true;

export function chatErrorRetryAfterMs(error: unknown): number | null {
  const { retryAfterMs } = asRecord(error);
  return isFiniteNumber(retryAfterMs) && retryAfterMs > 0 ? retryAfterMs : null;
}
