import { isRecord } from '../core/guards';

/**
 * Distinguishes lost connections (a laptop asleep, a switched network, a dropped broker link) from
 * bugs. An error with a server status got a response, so it is never noise.
 */

const TRANSPORT_TOKENS = [
  // The request failed before any response.
  'fetch failed',
  'Failed to fetch',
  'NetworkError when attempting to fetch resource',
  'Load failed',
  // Sockets and name resolution.
  'ECONNRESET',
  'ECONNREFUSED',
  'ECONNABORTED',
  'ENOTFOUND',
  'EAI_AGAIN',
  'ETIMEDOUT',
  'EHOSTUNREACH',
  'ENETUNREACH',
  'ENETDOWN',
  'EPIPE',
  'Keepalive timeout',
  'socket hang up',
  'Connect Timeout Error',
  'other side closed',
  'This socket has been ended by the other party',
  'socket disconnected before secure TLS connection was established',
  // The realtime link. Stale credentials heal with the next connect.
  'Connection refused: Not authorized',
  'Connection closed',
  'connack timeout',
  'client disconnecting',
] as const;

/** The realtime client's failed subscription is noise whatever it says. */
const TRANSPORT_ERROR_NAMES: readonly unknown[] = ['ErrorWithSubackPacket'];

const SERVER_STATUS = /\b(?:status|code)[=\s]\s*\d{3}\b|\(\d{3}\)/i;

export function isTransportNoiseMessage(text: string | null | undefined): boolean {
  if (!text || SERVER_STATUS.test(text)) return false;
  return TRANSPORT_TOKENS.some((token) => text.includes(token));
}

const isNoise = (value: unknown): boolean =>
  typeof value === 'string' && isTransportNoiseMessage(value);

/** One exception of an error event. */
export interface ExceptionValue {
  readonly type?: string;
  readonly value?: string;
}

/** An event is noise only when every exception in it is. */
export function isTransportNoiseEvent(
  values: readonly ExceptionValue[] | null | undefined,
): boolean {
  if (!values?.length) return false;
  return values.every(
    ({ type, value }) => TRANSPORT_ERROR_NAMES.includes(type) || isNoise(value) || isNoise(type),
  );
}

function looksLost(failure: unknown): boolean {
  if (!isRecord(failure)) return false;
  const { name, code, message } = failure;
  return TRANSPORT_ERROR_NAMES.includes(name) || isNoise(code) || isNoise(message);
}

/** Whether a failure, or its direct cause, is a lost connection. */
export function isConnectionLifecycleError(failure: unknown): boolean {
  if (typeof failure === 'string') return isNoise(failure);
  if (!isRecord(failure)) return false;
  return looksLost(failure) || looksLost(failure.cause);
}
