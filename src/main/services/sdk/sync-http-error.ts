/*
 * Turns a failed response into an error that carries its status, the server's code and the
 * requested delay. Message and code come from the first usable field of the body, whose shape may
 * vary.
 */
import { asRecord } from '@shared/core/guards';
import { serverRetryAfterMs } from './retry-delay';

/** A response outside 200 to 299. */
export class SyncHttpError extends Error {
  override readonly name = 'SyncHttpError';
  readonly status: number;
  /** The server's machine code, when it named one. */
  declare readonly code?: string;
  /** How long the server asks to wait, when it does. */
  declare readonly retryAfterMs?: number;

  constructor(message: string, status: number, code?: string, retryAfterMs?: number | null) {
    super(message);
    this.status = status;
    // The two optional fields are only declared, so without a value the property is absent, not
    // undefined.
    if (code !== undefined) this.code = code;
    if (typeof retryAfterMs === 'number') this.retryAfterMs = retryAfterMs;
  }
}

const firstText = (...values: readonly unknown[]): string | undefined =>
  values.find((value): value is string => typeof value === 'string' && value !== '');

export async function syncHttpError(
  response: Response,
  prefix: string,
  fallbackMessage: string,
): Promise<SyncHttpError> {
  // A body that isn't JSON must not hide the refusal itself: the fallback message and the status
  // still get through.
  const body = asRecord(await response.json().catch(() => null));
  const error = asRecord(body.error);
  return new SyncHttpError(
    prefix + (firstText(error.message, body.message) ?? fallbackMessage),
    response.status,
    firstText(asRecord(error.details).code, error.code, body.error_code),
    serverRetryAfterMs(response),
  );
}
