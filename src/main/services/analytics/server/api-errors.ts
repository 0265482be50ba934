/*
 * Turns the body of a failed response into a typed error that carries the status, a message and a
 * code. Both classes decode the body in the same way, but only AnalyticsApiError keeps the details
 * and shows the raw body when no message is found.
 */
import { asRecord, isRecord, parseJson, textOrNull, type UnknownRecord } from '@shared/core/guards';

/**
 * Reads { error: { message, code, details } } as well as a flat { message }, and the nested
 * message wins. A code or details outside `error` are ignored.
 */
function decode(body: string) {
  const { error, message } = asRecord(parseJson(body));
  const inner = asRecord(error);
  return {
    message: textOrNull(inner.message) ?? textOrNull(message),
    code: textOrNull(inner.code) ?? undefined,
    details: isRecord(inner.details) ? inner.details : undefined,
  };
}

export class AnalyticsApiError extends Error {
  override readonly name = 'AnalyticsApiError';
  readonly code?: string;
  readonly details?: UnknownRecord;

  constructor(
    readonly status: number,
    body: string,
  ) {
    const { message, code, details } = decode(body);
    super(message ?? `API ${status}: ${body}`);
    this.code = code;
    this.details = details;
  }
}

export class InsightsPackApiError extends Error {
  override readonly name = 'InsightsPackApiError';
  readonly code?: string;

  constructor(
    readonly status: number,
    body: string,
  ) {
    const { message, code } = decode(body);
    super(message ?? `API ${status}`);
    this.code = code;
  }
}
