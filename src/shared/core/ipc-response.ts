import { failureText } from './failure-text';
import { isRecord } from './guards';

/** The one response of every request channel between a page and the main process. */
export interface IpcSuccess<T = unknown> {
  readonly success: true;
  readonly data?: T;
  /** The tables that the data come from, for developers: only an unpackaged build names them. */
  readonly tablesRead?: readonly string[];
}

export interface IpcFailure {
  readonly success: false;
  /** A message for logs and for the page's error mapping, never shown raw. */
  readonly error?: string;
  readonly code?: string;
  readonly status?: number;
  readonly details?: Readonly<Record<string, unknown>>;
}

export type IpcResponse<T = unknown> = IpcSuccess<T> | IpcFailure;

/** A failed envelope. Of the error itself only a well-formed `code`, `status` and `details` pass. */
export function failedResponse(error: unknown, message = failureText(error)): IpcFailure {
  if (!isRecord(error)) return { success: false, error: message };
  const { code, status, details } = error;
  return {
    success: false,
    error: message,
    ...(typeof code === 'string' && { code }),
    ...(typeof status === 'number' && { status }),
    ...(isRecord(details) && { details }),
  };
}
