/*
 * Turns a rejected response into the failure values that the sign-in code passes around, and those
 * into the envelope for the IPC channels. The signal and the message are read separately from the
 * same parsed body, so a caller can merge them into one result. Details that are absent stay
 * absent as keys the whole way through.
 */
import { asRecord, isRecord, textOrNull } from '@shared/core/guards';
import type { IpcFailure } from '@shared/core/ipc-response';

/** The details of a rejected request, apart from its message. */
export interface FailureSignal {
  readonly status?: number;
  readonly errorCode?: string;
  readonly retryAfterSeconds?: number;
}

export type CaptchaCode =
  'captcha_cancelled' | 'captcha_unavailable' | 'captcha_failed' | 'captcha_loop';

export interface AuthFailure extends FailureSignal {
  readonly success: false;
  readonly error?: string;
  readonly code?: CaptchaCode;
}

export interface AuthUser {
  readonly id: string;
  readonly email: string;
  readonly roles: readonly string[];
}

export type AuthResult = { readonly success: true; readonly user?: AuthUser } | AuthFailure;

/** Whole or decimal seconds as a number or a string of digits; anything else is ignored. */
function positiveSeconds(value: unknown): number | undefined {
  // '30' gives 30 and ' 1.5 ' gives 1.5. '0', '-5' and the date form of Retry-After all give
  // undefined.
  const seconds =
    typeof value === 'string' && /^\d+(\.\d+)?$/.test(value.trim()) ? Number(value) : value;
  return typeof seconds === 'number' && Number.isFinite(seconds) && seconds > 0
    ? seconds
    : undefined;
}

export function errorSignalFrom(
  response: Response,
  body: Readonly<Record<string, unknown>>,
): FailureSignal {
  // The mere presence of details inside error decides: even if it is null there, body.details is
  // not consulted.
  const inner = isRecord(body.error) && 'details' in body.error ? body.error.details : body.details;
  const details = asRecord(inner);
  const errorCode = textOrNull(details.error_code);
  // The body's value comes first; the header counts when the body has no usable one.
  const retryAfterSeconds =
    positiveSeconds(details.retry_after_seconds) ??
    positiveSeconds(response.headers.get('Retry-After'));
  return {
    status: response.status,
    ...(errorCode !== null && { errorCode }),
    ...(retryAfterSeconds !== undefined && { retryAfterSeconds }),
  };
}

export function errorMessageFrom(
  body: Readonly<Record<string, unknown>>,
  fallback: string,
): string {
  const inner = asRecord(body.error);
  // The error may be a plain text or an object with its own message, so both forms are tried, and
  // a bare code is the last resort before the fallback.
  const texts = [body.message, body.error, inner.message, inner.code].map(textOrNull);
  return texts.find((text) => text !== null) ?? fallback;
}

/** The failed envelope of the channels that sign in or change a password. */
export function authErrorEnvelope(result: AuthFailure, fallback: string): IpcFailure {
  const code = result.errorCode ?? result.code;
  // An empty error text also gives way to the fallback. A code from the server takes precedence
  // over a captcha code.
  return {
    success: false,
    error: result.error || fallback,
    ...(code !== undefined && { code }),
    ...(result.status !== undefined && { status: result.status }),
    ...(result.retryAfterSeconds !== undefined && {
      details: { retry_after_seconds: result.retryAfterSeconds },
    }),
  };
}
